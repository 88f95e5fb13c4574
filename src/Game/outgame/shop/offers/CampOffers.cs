using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// Asks the server at each arrival in the camp which packages are offered now. One question follows the other.
/// <see cref="Now"/> is the latest arrival, and an answer counts only as long as it is: whoever asks for it waits by
/// <see cref="OfferArrival.Await{T}"/>. <see cref="Book"/> keeps what is offered. <see cref="Steps"/> is a bundle with
/// conditions of its own. <see cref="Work"/> and <see cref="RunEnds"/> collect what the server has to hear with the
/// next question.
/// </summary>
public sealed class CampOffers : ICampOffers, IForgetsAccount
{
    /// <summary>Seconds after which the game reads again how many packages are left.</summary>
    const float LeftKeepsSeconds = 300;

    Task _syncing = Task.CompletedTask;
    Task? _prefetch;

    /// <summary>
    /// When the server last said how many packages are left, in real time. No offer counts before it has.
    /// </summary>
    double _leftReadAt;

    public CampOffers()
    {
        Now = new(this, id: "");
        Book = new(this);
        Steps = new(this);
        Reports = new(this);
    }

    /// <summary>Replaced by the next arrival, and when the account or the channel has changed.</summary>
    internal OfferArrival Now { get; private set; }
    internal OfferBook Book { get; }
    internal OfferWork Work { get; } = new();
    internal OfferRunEnds RunEnds { get; } = new();
    internal StepUpOffer Steps { get; }
    internal OfferReports Reports { get; }

    public bool HasCurrentCampArrival => Now.Id.Length > 0;
    public bool HasPendingCommerceWork => Work.HasCommerce;
    public bool IsProgressionPolicy { get; private set; }

    public void BeginCampArrival()
    {
        Now = new(this, $"{Guid.NewGuid():N}");
        OfferDoors.Refresh();
    }

    public async Task RefreshOnCampArrivalAsync()
    {
        Task refresh = RefreshOfferStateForCurrentCampAsync();
        OfferArrival asked = Now;
        asked.IsAsking = true;
        try
        {
            await asked.Await(refresh);
            if (!Book.IsOpen)
                return;
            if (IAPManager.Instance.HasLoadedPackageCatalogForCurrentContext)
                ReadAgain().Watch("the packages of the camp");
            else if (!await asked.Await(IAPManager.Instance.ReloadPackageCatalogAsync(forceRefresh: false)))
            {
                Book.Close();
                DeferAutoPopupForCurrentArrival("catalog_unavailable");
            }
        }
        finally
        {
            asked.IsAsking = false;
            OfferDoors.Refresh();
        }
    }

    public Task RefreshOfferStateForCurrentCampAsync()
    {
        if (!HasCurrentCampArrival)
            BeginCampArrival();
        return _syncing = AskAfter(_syncing, Now);
    }

    public void BeginAutoPopupCatalogPrefetch()
    {
        IAPManager store = IAPManager.Instance;
        if (store.HasLoadedPackageCatalogForCurrentContext || _prefetch is { IsCompleted: false })
            return;
        _prefetch = store.ReloadPackageCatalogAsync(forceRefresh: false);
        _prefetch.Watch("the packages of the camp");
    }

    public void DeferAutoPopupForCurrentArrival(string reason) => Now.Defer(reason);

    public IReadOnlyList<Candidate> CollectAutoPopupCandidates() => Now.Collect();

    public IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds() => Now.CollectPackages();

    public bool CanPresentAutoPopup(Candidate candidate) => Now.CanPresent(candidate);

    public IEnumerator Co_Open(Candidate candidate)
    {
        Now.Prepare(candidate.Id);
        return candidate.Co_Read(Popups.Get<LimitedPackagePopupUI>());
    }

    public void ClosePopup() => PopupCanvasManager.InstanceOrNone?.FindPopup<LimitedPackagePopupUI>()?.Close();

    /// <summary>
    /// Tells the server that the three steps have opened by themselves, and that the player sees them.
    /// </summary>
    /// <returns>Whether the server knows it now.</returns>
    public Task<bool> ActivateStepUpAutoIntroductionAsync() => Now.TellSteps();

    void IForgetsAccount.ForgetAccount() => Forget(isOtherAccount: true);

    /// <param name="isOtherAccount">False when the same player goes on in another channel.</param>
    internal void Forget(bool isOtherAccount)
    {
        bool isInCamp = HasCurrentCampArrival;
        Now = new(this, id: "");
        IsProgressionPolicy = false;
        _prefetch = null;
        Book.Close();
        Steps.Forget();
        Reports.Forget(isOtherAccount);
        ClosePopup();
        OfferDoors.Refresh();
        if (isOtherAccount)
            Work.Forget();
        else if (isInCamp)
        {
            // When the game starts, the channel becomes known only after the player has arrived in the camp. His doors
            // appear, but nothing pops up while he is already walking.
            BeginCampArrival();
            DeferAutoPopupForCurrentArrival("release_channel_changed");
            RefreshOnCampArrivalAsync().Watch("the offers of another channel");
        }
    }

    async Task AskAfter(Task before, OfferArrival asked)
    {
        try
        {
            await asked.Await(before);
            await Ask(asked);
        }
        catch (OperationCanceledException) { }
        catch (Exception problem)
        {
            // Must not escape, or the next question, which awaits this one, would fail too.
            Log.Error("[offers] what is offered could not be read", problem);
            Book.Close();
        }
        finally
        {
            RunEnds.Drop();
        }
    }

    async Task Ask(OfferArrival asked)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
        {
            Book.Close();
            return;
        }
        Task<bool> left = ReadLeft(isForced: true);
        IapLimitedOfferSyncRequest question = Write();
        (OfferWork.Counts, string) work = Work.Tell(question);
        bool tellsRun = RunEnds.Tell(question);
        ServerAnswer<IapLimitedOfferSyncResponse> answer = await asked.Await(
            BackendClient.Ask(BackendClients.Iap.SyncLimitedPackageOffersAsync(question, CancellationToken.None))
        );
        if (answer.Granted is not { Enabled: true } told)
        {
            Book.Close();
            return;
        }
        if (!Book.IsOpen)
        {
            BackendClients.Iap.InvalidatePackageCatalogCache();
            await asked.Await(IAPManager.Instance.ReloadPackageCatalogAsync(forceRefresh: true));
        }
        // Nothing is offered before it is known how many packages are left, so that is asked twice if need be.
        bool isLeftKnown = await asked.Await(left) || await asked.Await(ReadLeft(isForced: false));
        if (!isLeftKnown)
            return;
        Work.Told(work);
        if (tellsRun)
            RunEnds.Told();
        Take(told);
    }

    void Take(IapLimitedOfferSyncResponse told)
    {
        IsProgressionPolicy = told.ProgressionPolicy;
        RetentionTelemetry.ObserveServerClock(told.ServerTimeMs);
        IReadOnlyDictionary<string, IapLimitedOfferStateFb>? before = Book.Take(told);
        Steps.KeepUnlocked();
        Now.Take(told.AutoPopupPackageId, told.AutoPopupSource);
        Reports.TellSync(told, before);
    }

    /// <summary>The question, without what <see cref="Work"/> and <see cref="RunEnds"/> add.</summary>
    IapLimitedOfferSyncRequest Write() =>
        new()
        {
            campEventId = Now.Id,
            sessionId = Reports.Session,
            appVersion = Application.Version,
            campWakeUpTutorialDone = SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone,
            heroPickUpTutorialDone = SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone,
            epicEquipLimitedPackageEligible = SaveLoadDataManager.Instance.IsEpicEquipLimitedPackageEligible,
            highestNormalStageCleared = SaveLoadDataManager.Instance.Server.highestNormalStageCleared,
            runCount = SaveLoadDataManager.Instance.Local.runCount,
            stepUpIntroEligible = Steps.FindIntroduction(needsPick: false) is not null,
            suppressedPackageIds =
            [
                .. Book.Packages.Prepend(LimitedPackageCampService.StepUpBundleKey).Where(SilencedOffers.Has),
            ],
        };

    /// <summary>Reads the packages again while the game goes on, and now and then how many are left.</summary>
    async Task ReadAgain()
    {
        Task<bool> packages = IAPManager.Instance.ReloadPackageCatalogAsync(forceRefresh: false);
        if (Game.Current.Clock.IsRealOver(_leftReadAt + LeftKeepsSeconds))
            await ReadLeft(isForced: false);
        await packages;
        OfferDoors.Refresh();
    }

    async Task<bool> ReadLeft(bool isForced)
    {
        bool isRead = await ShopManager.Instance.Packages.Read(isForced: isForced);
        if (isRead)
            _leftReadAt = Game.Current.Clock.RealTime;
        return isRead;
    }
}
