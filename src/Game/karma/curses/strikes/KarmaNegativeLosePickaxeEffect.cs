public sealed class KarmaNegativeLosePickaxeEffect : KarmaNegativeLoseAmountEffect
{
    protected override void Take(Player player) => ItemManager.Instance.AddPickaxes(-lossAmount);
}
