/// <summary>
/// Takes a fixed number of pickaxes; the base class offers it only while Owned covers that number.
/// </summary>
public sealed class KarmaNegativeLosePickaxeEffect : KarmaNegativeLoseAmountEffect
{
    protected override int Owned => ItemManager.Instance.Pickaxes;

    protected override void Take(Player player) => ItemManager.Instance.AddPickaxes(-lossAmount);
}
