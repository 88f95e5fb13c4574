/*
 * Plays the shop of the camp for a test, which fills Candidates, decides through Sync when and how
 * the shop answers, and reads from Shown what was opened. Both refreshes return the same task, so
 * one result or exception ends both. A deferral keeps its reason in Blocked and empties the
 * collected candidates until the next arrival begins.
 */
using System.Collections;
using Engine;
using OutGame.IAP;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

/// <summary>A shop whose answers the test holds back.</summary>
sealed class Offers(List<string>? shown = null) : ICampOffers
{
    public List<Candidate> Candidates { get; } = [];
    /// <summary>
    /// A list that is passed in is used itself, so its owner sees each offer as it opens.
    /// </summary>
    public List<string> Shown { get; } = shown ?? [];
    public TaskCompletionSource Sync { get; } = new();
    public string? Blocked { get; private set; }

    /// <summary>How long a player reads one.</summary>
    public float ReadingSeconds { get; init; } = 0.5f;

    public bool HasCurrentCampArrival { get; private set; }
    public bool HasPendingCommerceWork { get; set; }
    public bool IsProgressionPolicy => true;

    public void BeginCampArrival()
    {
        HasCurrentCampArrival = true;
        Blocked = null;
    }

    public Task RefreshOnCampArrivalAsync() => Sync.Task;

    public Task RefreshOfferStateForCurrentCampAsync() => Sync.Task;

    public void BeginAutoPopupCatalogPrefetch() { }

    public void DeferAutoPopupForCurrentArrival(string reason) => Blocked = reason;

    public IReadOnlyList<Candidate> CollectAutoPopupCandidates() => Blocked is null ? Candidates : [];

    public IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds() =>
        [.. CollectAutoPopupCandidates().Select(one => one.PackageId)];

    /// <summary>
    /// Such a candidate is still collected; it is turned down only here.
    /// </summary>
    public bool CanPresentAutoPopup(Candidate candidate) => candidate.PackageId != "sold out";

    public IEnumerator Co_Open(Candidate candidate)
    {
        // Noted before the reading time, so an offer counts while it is still open. A package
        // gives "good" and a bundle "steps", as just one of the two keys has text.
        Shown.Add(candidate.PackageId + candidate.BundleKey);
        yield return Wait.RealSeconds(ReadingSeconds);
    }

    public void ClosePopup() { }
}
