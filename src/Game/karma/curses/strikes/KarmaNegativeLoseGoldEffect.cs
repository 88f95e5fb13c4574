public sealed class KarmaNegativeLoseGoldEffect : KarmaNegativeLoseAmountEffect
{
    protected override void Take(Player player) => ItemManager.Instance.AddGold(-lossAmount);
}
