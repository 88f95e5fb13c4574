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

    /// <summary>Keeps all offers from opening by themselves until the next arrival.</summary>
    /// <param name="reason">For those who read logs.</param>
    void DeferAutoPopupForCurrentArrival(string reason);

    /// <summary>The offers that may open by themselves, the best first.</summary>
    IReadOnlyList<LimitedPackageCampService.AutoPopupCandidate> CollectAutoPopupCandidates();
    IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds();
    bool CanPresentAutoPopup(LimitedPackageCampService.AutoPopupCandidate candidate);

    /// <summary>Lets an offer open by itself, and waits until the player has closed it.</summary>
    IEnumerator Co_Open(LimitedPackageCampService.AutoPopupCandidate candidate);
    void ClosePopup();
}
