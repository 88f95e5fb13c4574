using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// One opening of the counter, and what is told of it. An answer that comes for an earlier one finds nothing to change.
/// </summary>
/// <param name="id">The id of a package or a bundle.</param>
/// <param name="source">"manual" when the player has opened it.</param>
sealed class OfferVisit(string id, string source)
{
    public string Id => id;
    public bool IsManual => OfferOpenings.IsManual(source);
    public IReadOnlyList<PackageEntry>? Steps { get; init; }

    /// <summary>The weeks in which supplies are sold. Null for anything else.</summary>
    public PickupPackagePeriodFb? Period { get; init; }
    public bool IsPackage => Steps is null && Period is null;

    public bool IsInSight { get; set; }
    public bool IsSeen { get; private set; }
    public bool IsConfirmed { get; set; }
    public bool IsOrdered { get; set; }
    public bool HasEnded { get; set; }
    public double? LeavesAt { get; set; }
    public double CountedAt { get; set; }
    public TimeLeft? Left { get; set; }

    static ArrivalOffers Offers => LimitedPackageCampService.Own;

    /// <summary>The package that is shown. Null when it isn't there any more.</summary>
    /// <param name="left">How many of the supplies can still be bought.</param>
    public PackageEntry? Find(out int left)
    {
        left = 0;
        if (Period is null)
            return IAPManager.Instance.Catalog.Find(id);
        return PickupPackagePolicy.TryGetAvailable(id, Period.periodId, out PackageEntry? entry, out _, out left)
            ? entry
            : null;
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
        double? waited = Offers.Openings.Present(source);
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
        if (isSilenced)
            Offers.Openings.SuppressToday(id);
        if (IsConfirmed)
            TellClosed(
                IsOrdered ? "purchase"
                : HasEnded ? "expired"
                : "dismiss"
            );
    }

    public void TellClosed(string why) => Offers.Reports.RecordClosed(id, why).Watch("an offer that was closed");
}
