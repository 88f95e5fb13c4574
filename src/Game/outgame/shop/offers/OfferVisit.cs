using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// One opening of Zeriz's counter, and the reports about it. Each opening is a new object, so that a late answer to an
/// earlier one can't change what is shown now. It shows a bundle (<see cref="Steps"/>), supplies (<see cref="Period"/>)
/// or else a package.
/// </summary>
/// <param name="id">The id of a package or a bundle.</param>
/// <param name="source">"manual" when the player has opened it.</param>
sealed class OfferVisit(string id, string source)
{
    public string Id => id;
    public bool IsManual => OfferArrival.IsManual(source);

    /// <summary>The packages of a bundle. Null for anything else.</summary>
    public IReadOnlyList<PackageEntry>? Steps { get; init; }

    /// <summary>The weeks in which supplies are sold. Null for anything else.</summary>
    public PickupPackagePeriodFb? Period { get; init; }
    public bool IsPackage => Steps is null && Period is null;

    /// <summary>
    /// Set in the first step in which the popup is open. One step later the player has seen a whole picture of it.
    /// </summary>
    public bool IsInSight { get; set; }
    public bool IsSeen { get; private set; }

    /// <summary>The server has begun the offer's time, so it can be bought.</summary>
    public bool IsConfirmed { get; set; }
    public bool IsOrdered { get; set; }

    /// <summary>When the popup closes by itself, in real time. Null while there is something to buy.</summary>
    public double? LeavesAt { get; set; }

    /// <summary>When the time left was last looked at, in real time, and what was written then.</summary>
    public double CountedAt { get; set; }
    public TimeLeft? Left { get; set; }

    static CampOffers Offers => LimitedPackageCampService.Own;

    /// <summary>The package that is shown. Null when it isn't there any more.</summary>
    /// <param name="left">How many of the supplies can still be bought.</param>
    public PackageEntry? Find(out int left)
    {
        left = 0;
        if (Period is null)
            return IAPManager.Instance.Catalog.Find(id);
        if (PickupPackagePolicy.Find(id, Period.periodId) is not { } supplies)
            return null;
        left = supplies.Left;
        return supplies.Package;
    }

    public void See()
    {
        IsSeen = true;
        if (Period is not null)
            return;
        if (!IsManual)
        {
            Offers.Reports.TellSeen(id, "auto_popup");
            if (Steps is not null)
                Offers.ActivateStepUpAutoIntroductionAsync().Watch("steps that were seen");
        }
        foreach (PackageEntry step in Steps ?? [])
            Offers.Reports.TellSeen(step.Id, "step_up_card");
        double? waited = Offers.Now.Present(source);
        Offers.Reports.TellOpened(id, source, waited);
    }

    /// <summary>Lets the server begin the offer's time.</summary>
    public Task<ServerAnswer<LimitedPackageMetadataFb>> Confirm() =>
        BackendClient.Ask(Offers.Reports.Activate(id, source));

    /// <param name="isSilenced">The player doesn't want to see it again today.</param>
    public void End(bool isSilenced)
    {
        if (!IsPackage)
            return;
        if (isSilenced && SilencedOffers.TryAdd(id))
            Offers.Reports.Record(id, "suppress_today").Watch("what he doesn't want to see today");
        if (IsConfirmed)
            TellClosed(
                IsOrdered ? "purchase"
                : LeavesAt is not null ? "expired"
                : "dismiss"
            );
    }

    public void TellClosed(string why) => Offers.Reports.RecordClosed(id, why).Watch("an offer that was closed");
}
