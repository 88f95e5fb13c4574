/*
 * Answers the camp's questions about offers, gifts and notices with results drawn from chance, and
 * leaves delays and failures to the Trouble it is given. A call may throw at once through MayFail,
 * or hand back a task or coroutine that ends late. While the trouble is off nothing throws, but
 * the late steps still take their time. BeginCampArrival sets a flag that nothing here clears.
 */
using System.Collections;
using OutGame.IAP;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

/// <summary>
/// Stands in for the offers, gifts and notices that an arrival in the camp asks for. Each call may fail or be late.
/// </summary>
sealed class TroubledArrival(Trouble trouble, Random chance) : ICampOffers, IDailyGifts, INoticeBoard
{
    public bool HasCurrentCampArrival { get; private set; }
    /// <summary>
    /// Drawn anew at each read, so two reads in a row may differ.
    /// </summary>
    public bool HasPendingCommerceWork => chance.Next(2) == 0;
    public bool IsProgressionPolicy => true;
    bool IDailyGifts.IsOpen => false;

    public void BeginCampArrival() => HasCurrentCampArrival = true;

    public Task RefreshOnCampArrivalAsync() => trouble.LateAsync();

    public Task RefreshOfferStateForCurrentCampAsync() => trouble.LateAsync();

    public void BeginAutoPopupCatalogPrefetch() => trouble.MayFail();

    public void DeferAutoPopupForCurrentArrival(string reason) { }

    public IReadOnlyList<Candidate> CollectAutoPopupCandidates()
    {
        trouble.MayFail();
        return chance.Next(2) == 0
            ? []
            :
            [
                Candidate.ForBundle("steps", LimitedPackageCampService.AutoPopupPresentation.StepUpBundle, [new()]),
                Candidate.ForPackage("one"),
            ];
    }

    public IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds() => [];

    public bool CanPresentAutoPopup(Candidate candidate) => chance.Next(3) > 0;

    public IEnumerator Co_Open(Candidate candidate)
    {
        // This throws in the call itself, while a failure inside Co_Late shows only once the
        // coroutine is stepped.
        trouble.MayFail();
        return trouble.Co_Late();
    }

    public void ClosePopup() { }

    public void Open(DailyService.DailyGiftStatus season) => trouble.MayFail();

    public void Close() { }

    public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed() => trouble.Co_Late();

    public IEnumerator Co_ShowNoticesAndWaitUntilClosed() => trouble.Co_Late();
}
