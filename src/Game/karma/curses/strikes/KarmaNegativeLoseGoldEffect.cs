/// <summary>
/// Takes a fixed sum of gold; the base class offers it only while Owned covers that sum.
/// </summary>
public sealed class KarmaNegativeLoseGoldEffect : KarmaNegativeLoseAmountEffect
{
    protected override int Owned => ItemManager.Instance.Gold;

    protected override void Take(Player player) => ItemManager.Instance.AddGold(-lossAmount);
}
