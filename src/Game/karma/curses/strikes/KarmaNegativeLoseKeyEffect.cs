/// <summary>
/// Takes a fixed number of keys; the base class offers it only while Owned covers that number.
/// </summary>
public sealed class KarmaNegativeLoseKeyEffect : KarmaNegativeLoseAmountEffect
{
    protected override int Owned => ItemManager.Instance.Keys;

    protected override void Take(Player player) => ItemManager.Instance.AddKeys(-lossAmount);
}
