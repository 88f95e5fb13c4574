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

    /// <param name="coin">Left out, it keeps the picture that it has.</param>
    internal void Show(RaidBonus bonus, Picture? coin)
    {
        icon.picture = coin ?? icon.picture;
        amountText.Value = "+" + ResultNumbers.Grouped(Math.Max(0, bonus.Amount));
        claim.Object.IsOn = bonus.IsReady;
        taken.Object.IsOn = bonus.IsTaken;
        notEligible.Object.IsOn = bonus is { IsReady: false, IsTaken: false };
    }
}
