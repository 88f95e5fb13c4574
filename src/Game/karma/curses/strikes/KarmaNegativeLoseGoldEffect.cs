public sealed class KarmaNegativeLoseGoldEffect : KarmaNegativeLoseAmountEffect
{
    public KarmaNegativeLoseGoldEffect() => lossAmount = 100;

    protected override void Take(Player player) => ItemManager.Instance.AddGold(-lossAmount);
}
