/// <summary>
/// Takes a share of the gold the hero holds at that moment, worked out anew for the check and for
/// the payment.
/// </summary>
public sealed class KarmaNegativeLoseGoldPercentEffect : KarmaNegativeLossEffect
{
    public required float lossPercent;

    public override object[] GetDescriptionArguments() => [Percent(lossPercent)];

    protected override bool CanBePaid => Loss > 0;

    /// <summary>
    /// Small sums round to nothing: 4 gold at 0.1 gives 0, so CanBePaid is false.
    /// </summary>
    int Loss => (int)MathF.Round(ItemManager.Instance.Gold * lossPercent);

    protected override void Take(Player player) => ItemManager.Instance.AddGold(-Loss);
}
