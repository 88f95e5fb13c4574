using Engine;

/// <summary>One bonus in the window of rewards: it can be taken, was taken, or has to be earned first.</summary>
public sealed class RaidBonusRow : Component
{
    public required Image icon;
    public required Text amountText;
    public required PayButton claim;
    public required Box taken;

    /// <summary>Says that the coins have to be earned first.</summary>
    public required Box notEligible;

    public void Show(int amount, bool isReady, bool isTaken)
    {
        amountText.Value = "+" + ResultNumbers.Grouped(Math.Max(0, amount));
        claim.Object.IsOn = isReady;
        taken.Object.IsOn = isTaken;
        notEligible.Object.IsOn = !isReady && !isTaken;
    }
}
