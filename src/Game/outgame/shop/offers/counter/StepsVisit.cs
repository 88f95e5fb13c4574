using Engine;
using OutGame.IAP;

/// <summary>Three packages that are bought one after the other. They have no end, and wait for no server.</summary>
sealed class StepsVisit(LimitedPackagePopupUI counter, string bundle, string source, IReadOnlyList<PackageEntry> steps)
    : OfferVisit(counter, bundle, source)
{
    public override void Show() => Counter.Lay(steps);

    public override void Buy(PackageEntry package)
    {
        if (OfferBook.IsForSale(package))
            Store.Purchase(package.Id);
    }

    protected override void Seen()
    {
        foreach (PackageEntry step in steps)
            Offers.Reports.TellSeen(step.Id, "step_up_card");
        TellSeen();
        if (!IsManual)
            Offers.ActivateStepUpAutoIntroductionAsync().Watch("steps that were seen");
    }
}
