using System.Collections;

namespace OutGame.IAP;

/// <summary>Packages that are offered in the camp for a limited time.</summary>
public interface ICampOffers
{
    bool HasCurrentCampArrival { get; }

    /// <summary>
    /// Whether the player has bought, merged or looked for something of which the server hasn't heard yet.
    /// </summary>
    bool HasPendingCommerceWork { get; }

    /// <summary>Whether the server chooses offers by what the player does.</summary>
    bool IsProgressionPolicy { get; }

    void BeginCampArrival();
    Task RefreshOnCampArrivalAsync();
    Task RefreshOfferStateForCurrentCampAsync();
    void BeginAutoPopupCatalogPrefetch();
    void NotifyCommerceStateChanged();

    /// <summary>Keeps all offers from opening by themselves until the next arrival.</summary>
    /// <param name="reason">For those who read logs.</param>
    void DeferAutoPopupForCurrentArrival(string reason);

    /// <summary>The offers that may open by themselves, the best first.</summary>
    IReadOnlyList<LimitedPackageCampService.AutoPopupCandidate> CollectAutoPopupCandidates();
    IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds();
    bool CanPresentAutoPopup(LimitedPackageCampService.AutoPopupCandidate candidate);

    /// <param name="packageId">The id of a package, or the key of a bundle.</param>
    void PrepareAutoPopupOpen(string packageId);
    IEnumerator Co_OpenPackageAndWaitUntilClosed(string packageId);
    IEnumerator Co_OpenStepUpBundleAndWaitUntilClosed(IReadOnlyList<PackageEntry> entries, string bundleKey);
    void ClosePopup();
}
