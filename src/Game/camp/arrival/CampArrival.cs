using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Boot;
using OutGame.IAP;
using Step = CampArrivalFlowManager.Step;

/// <summary>
/// Runs the hero's arrival in the camp: everything new is shown once, one thing after the other. Until then the hero
/// can't walk away.
/// </summary>
public sealed class CampArrival
{
    readonly GameManager _game;
    readonly BossBlessingNews _bossBlessings;
    bool _waitsForQueue;

    /// <summary>What the player has found on his way and hasn't been shown yet.</summary>
    IReadOnlyList<RewardPopup.RewardItemData>? _finds;

    public CampArrival(GameManager game)
    {
        _game = game;
        Hold = new(game);
        Gifts = new(game, Hold, News);
        Packages = new(game, Hold, News);
        Introductions = new(game, Hold, News);
        _bossBlessings = new(game);
    }

    public InputHold Hold { get; }
    public NewThings News { get; } = new();
    public GiftSteps Gifts { get; }
    public PackageSteps Packages { get; }
    public FeatureIntroductions Introductions { get; }

    /// <summary>
    /// While this is true, nothing begins: after the start of the game it takes a while until the player sees the camp.
    /// </summary>
    public bool WaitsForReveal { get; private set; }

    /// <summary>At the next arrival neither a gift nor a notice opens by itself.</summary>
    public bool SuppressesGift { get; set; }

    /// <summary>At the next arrival no notice opens by itself.</summary>
    public bool SuppressesNotice { get; set; }

    /// <summary>
    /// Whether the news of an arrival are being shown. The queue is asked too: it is idle one step before
    /// <see cref="_waitsForQueue"/> changes, and a camp that is built in that step needs news of its own.
    /// </summary>
    bool IsUnderWay => _waitsForQueue && !CampArrivalFlowManager.Instance.IsIdle;

    /// <summary>False while an interrupted run waits to be continued, and during the first lessons.</summary>
    static bool CanBegin =>
        SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        && !SaveLoadDataManager.Instance.Continues.IsNormalWaiting
        && SaveLoadDataManager.Instance.IsCampTutorialDone
        && SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone;

    /// <summary>Called when a camp is built and the hero stands in it.</summary>
    public void CampStands()
    {
        Packages.ForgetCamp();
        DailyQuestManager.Instance.ReachCamp();
        AchievementManager.Instance.ForceFlushProgressAsync().Watch("telling of achievements");
        if (HiddenMineLocalState.TryConsumeVisitRewardsForPopup(out List<RewardPopup.RewardItemData> finds))
            ShowFinds(finds);
        Begin();
        _game.Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint("camp"));
        _game.Run(LeaderboardService.Co_SubmitOnceADay());
    }

    /// <summary>Shows what is new. Also called when a lesson in the camp has ended.</summary>
    public void Begin()
    {
        // After a practice the player comes back into a camp that he has just seen.
        if (CanBegin && !_game.Practice.IsUnderWay)
            _game.Run(Co_CampEntrySequence());
    }

    public void WaitForReveal() => WaitsForReveal = true;

    public void Reveal()
    {
        WaitsForReveal = false;
        // This is said in any case, even before a lesson or an interrupted run.
        AccountFlows.SayWhatIsLeft();
    }

    /// <summary>
    /// Opens the list of modes behind the cover of the way home, so that the player finds it as he left it.
    /// </summary>
    public IEnumerator Co_PrepareEventModePopupForCampReveal()
    {
        const float LongestSeconds = 3;
        bool isReady = false;
        CampArrivalFlowManager.Instance.Enqueue(Step.EventModePopupRestore, () =>
            Co_CampEntryRestoreEventModePopupStep(() => isReady = true)
        );
        yield return Wait.While(() => !isReady, LongestSeconds);
        if (!isReady)
            Log.Warning("[CampArrivalFlow] the camp is shown without the list of modes");
    }

    /// <summary>Shows the things that were found where the hero comes from.</summary>
    public void ShowFinds(IReadOnlyList<RewardPopup.RewardItemData> finds)
    {
        _finds = finds;
        CampArrivalFlowManager.Instance.Enqueue(Step.HiddenMineVisitRewards, Co_CampEntryHiddenMineVisitRewardsStep);
    }

    /// <summary>Called when a lesson begins, which is enough news for one arrival.</summary>
    public void NotifyMandatoryTutorialStartedAtCamp()
    {
        Packages.BlockByLesson();
        News.NoteOpened();
    }

    /// <summary>Called when the scene is left.</summary>
    internal void Forget()
    {
        WaitsForReveal = false;
        SuppressesGift = false;
        SuppressesNotice = false;
        DropNews();
    }

    internal void WaitForLesson(bool isWaiting)
    {
        if (isWaiting)
        {
            NotifyMandatoryTutorialStartedAtCamp();
            _game.SetCampEntryPhase(GameManager.CampEntryPhase.TutorialWait);
        }
        else if (_game.CurrentCampEntryPhase == GameManager.CampEntryPhase.TutorialWait)
            _game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }

    /// <summary>Called when the hero leaves the camp before everything was shown.</summary>
    internal void Cancel()
    {
        DropNews();
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        hub.CloseTutorialContentsOpenPopup();
        hub.rewards.Withdraw();
        Game.Find<IDailyGifts>()?.Close();
        Game.Find<INoticeBoard>()?.Close();
        LimitedPackageCampService.Offers.ClosePopup();
    }

    void DropNews()
    {
        _finds = null;
        Packages.ForgetCandidates();
        Hold.Drop();
    }

    IEnumerator Co_CampEntrySequence()
    {
        _game.SetCampEntryPhase(GameManager.CampEntryPhase.MapBuild);
        int hold = Hold.Take();
        bool showsGift = !SuppressesGift;
        bool showsNotice = !SuppressesGift && !SuppressesNotice;
        SuppressesGift = false;
        SuppressesNotice = false;
        try
        {
            while (WaitsForReveal)
                yield return null;
            // If another camp was built just before, its news go on and count for this one too.
            if (!IsUnderWay && hold == Hold.Generation && CanBegin)
                yield return Co_CampEntrySequenceCore(showsGift, showsNotice);
            while (IsUnderWay)
                yield return null;
        }
        finally
        {
            // Usually the steps have released the hero already, but one of them may have failed.
            if (hold == Hold.Generation && Hold.IsHeld)
                Hold.Drop();
        }
    }

    IEnumerator Co_CampEntrySequenceCore(bool showsGift, bool showsNotice)
    {
        _waitsForQueue = true;
        try
        {
            CampArrivalFlowManager queue = CampArrivalFlowManager.Instance;
            Gifts.BeginArrival();
            BorderBlockadeService.Instance.WarmupOverview();
            bool isFirst = !queue.HasOutstandingSteps;
            Hold.ExpectOffer(true);
            queue.Enqueue(Step.ContentUnlock, Introductions.Co_RunPendingCampContentUnlockPopups);
            queue.Enqueue(Step.BossBlessingUnlock, _bossBlessings.Co_ReconcileBossBlessingsAtCamp);
            queue.Enqueue(Step.DailyAttendance, () => Gifts.Co_CampEntryAttendanceStep(showsGift));
            queue.Enqueue(Step.Notice, () => Co_CampEntryNoticeStep(showsNotice));
            ResonanceStones.LayAfterArrival();
            // Prepared last, since a shop that fails must not keep the other steps from being queued.
            PackageSteps.Sync? offers = Packages.Prepare(isFirst);
            queue.Enqueue(Step.LimitedPackage, () => Packages.Co_CampEntryLimitedPackageStep(offers));
            queue.Enqueue(Step.LimitedPackageAutoPopup, Packages.Co_CampEntryLimitedPackageAutoPopupStep);
            while (!queue.IsIdle)
                yield return null;
        }
        finally
        {
            _waitsForQueue = false;
        }
    }

    /// <summary>Opens the notices, but only once after each start of the program.</summary>
    IEnumerator Co_CampEntryNoticeStep(bool showsNotice)
    {
        AccountPassage passage = Game.Own<AccountPassage>();
        INoticeBoard? board = showsNotice && !passage.HasOpenedNews && News.MayOpen ? Game.Find<INoticeBoard>() : null;
        try
        {
            if (board is null)
                yield break;
            yield return Wait.While(static () => NewThings.IsPlayerBusy);
            // Asked again, since a newcomer may have had a lesson meanwhile, which is enough.
            if (!News.MayOpen)
                yield break;
            passage.HasOpenedNews = true;
            News.NoteOpened();
            yield return board.Co_OpenAutomaticallyAndWaitUntilClosed();
        }
        finally
        {
            Hold.ReleaseUnlessOfferOpens();
        }
        // These notices lie over the camp, and the hero can walk meanwhile.
        yield return board.Co_ShowNoticesAndWaitUntilClosed();
    }

    IEnumerator Co_CampEntryRestoreEventModePopupStep(Action onReady)
    {
        try
        {
            yield return Wait.While(static () => UIManager.Instance.IsTransitioning);
            if (SaveLoadDataManager.Instance.CurrentStage != StageType.Camp)
                yield break;
            PopupCanvasManager.Instance.OpenEventModePopup();
            yield return Wait.While(static () => UIManager.Instance.IsTransitioning);
            // Opened now, since later they would take a press that is meant for the list.
            OpenFinds();
        }
        finally
        {
            onReady();
        }
    }

    /// <summary>False when nothing was found, or when the finds were shown already.</summary>
    bool OpenFinds()
    {
        if (_finds is not { } finds)
            return false;
        _finds = null;
        PopupCanvasManager.Instance.OpenRewardPopup(finds);
        return true;
    }

    IEnumerator Co_CampEntryHiddenMineVisitRewardsStep()
    {
        const float LongestOpeningSeconds = 3;
        if (!OpenFinds())
            yield break;
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        yield return Wait.While(() => !IsShown(), LongestOpeningSeconds);
        yield return Wait.While(IsShown);

        bool IsShown() => hub.FindPopup<RewardPopup>() is { IsOpen: true };
    }
}
