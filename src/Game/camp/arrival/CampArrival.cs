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

    /// <summary>Holds the hero in the newest camp.</summary>
    Routine? _arrival;

    /// <summary>Whether the news of an arrival are being shown.</summary>
    bool _isTelling;

    /// <summary>What the player has found on his way and hasn't been shown yet.</summary>
    IReadOnlyList<RewardPopup.RewardItemData>? _finds;

    public CampArrival(GameManager game)
    {
        _game = game;
        Hold = new(game);
        News = new(Hold);
        Gifts = new(game, Hold, News);
        Packages = new(game, Hold, News);
        Introductions = new(game, Hold, News);
        _bossBlessings = new(game);
    }

    public InputHold Hold { get; }
    public NewThings News { get; }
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
        if (!CanBegin || _game.Practice.KnowsCamp)
            return;
        bool showsGift = !SuppressesGift;
        bool showsNotices = showsGift && !SuppressesNotice;
        SuppressesGift = false;
        SuppressesNotice = false;
        // If another camp was built just before, its news go on and count for this one too.
        if (_isTelling)
            return;
        _arrival?.Stop();
        _arrival = _game.Run(Co_CampEntrySequence(showsGift, showsNotices));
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
        _arrival?.Stop();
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

    /// <summary>Called when the queue has run empty or was stopped.</summary>
    internal void End() => _isTelling = false;

    void DropNews()
    {
        _finds = null;
        Packages.ForgetCandidates();
        Hold.Drop();
    }

    IEnumerator Co_CampEntrySequence(bool showsGift, bool showsNotices)
    {
        Hold.Take();
        try
        {
            while (WaitsForReveal)
                yield return null;
            if (!CanBegin)
                yield break;
            QueueNews(showsGift, showsNotices);
            while (_isTelling)
                yield return null;
        }
        finally
        {
            // Usually the steps have released the hero already, but one of them may have failed.
            Hold.Drop();
        }
    }

    /// <summary>
    /// Queues everything that may open by itself, in the order of <see cref="Step"/>. Another thing needs a number
    /// there and a line here, with <see cref="NewThings.Co_Show"/>.
    /// </summary>
    void QueueNews(bool showsGift, bool showsNotices)
    {
        CampArrivalFlowManager queue = CampArrivalFlowManager.Instance;
        bool isFirst = !queue.HasOutstandingSteps;
        BorderBlockadeService.Instance.WarmupOverview();
        queue.Enqueue(Step.ContentUnlock, Introductions.Co_RunPendingCampContentUnlockPopups);
        queue.Enqueue(Step.BossBlessingUnlock, _bossBlessings.Co_ReconcileBossBlessingsAtCamp);
        if (showsGift)
            queue.Enqueue(Step.DailyAttendance, Gifts.Co_CampEntryAttendanceStep);
        queue.Enqueue(Step.LimitedPackage, Packages.Co_CampEntryLimitedPackageStep);
        if (showsNotices)
            queue.Enqueue(Step.Notice, () => News.Co_Show(new(Co_ShowNotices) { IsThere = AreNoticesNew }));
        ResonanceStones.LayAfterArrival();
        queue.Enqueue(Step.LimitedPackageAutoPopup, Packages.Co_CampEntryLimitedPackageAutoPopupStep);
        _isTelling = true;
        // Last, since a shop that fails must not keep anything from being queued.
        Packages.Prepare(isFirst);
    }

    /// <summary>They open only once after each start of the program.</summary>
    static bool AreNoticesNew() => !Game.Own<AccountPassage>().HasOpenedNews && Game.Find<INoticeBoard>() is not null;

    static IEnumerator Co_ShowNotices()
    {
        Game.Own<AccountPassage>().HasOpenedNews = true;
        INoticeBoard board = Game.Of<INoticeBoard>();
        yield return board.Co_OpenAutomaticallyAndWaitUntilClosed();
        // These lie over the camp, and the hero can walk meanwhile.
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
        if (OpenFinds())
            yield return Wait.While(static () => PopupCanvasManager.Instance.rewards.IsWithPlayer);
    }
}
