public sealed class KarmaNegativeLoseKeyEffect : KarmaNegativeLoseAmountEffect
{
    protected override void Take(Player player) => ItemManager.Instance.AddKeys(-lossAmount);
}
