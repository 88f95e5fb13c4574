using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Boot;
using OutGame.IAP;
using Step = CampArrivalFlowManager.Step;

/// <summary>
/// What happens when the camp stands and the hero is in it: everything new is shown once, one thing after the other. He
/// is held for it, and for nothing else.
/// </summary>
public sealed class CampArrival
{
    readonly GameManager _game;
    readonly BossBlessingNews _bossBlessings;
    bool _isUnderWay;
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

    /// <summary>The first camp of a game is seen late; until then nothing begins.</summary>
    public bool WaitsForReveal { get; private set; }

    /// <summary>For the next arrival only: no gift opens by itself, and no notice.</summary>
    public bool SuppressesGift { get; set; }

    /// <summary>For the next arrival only.</summary>
    public bool SuppressesNotice { get; set; }

    /// <summary>
    /// Without the queue's last word its end would be noticed a step later, and another camp that is built then would
    /// be left out.
    /// </summary>
    bool IsUnderWay => _isUnderWay && !CampArrivalFlowManager.Instance.IsIdle;

    /// <summary>Not while an interrupted run may still take the hero away.</summary>
    static bool CanBegin =>
        SaveLoadDataManager.Instance.CurrentStage == StageType.Camp
        && !SaveLoadDataManager.Instance.Continues.IsNormalWaiting
        && SaveLoadDataManager.Instance.IsCampTutorialDone
        && SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone;

    /// <summary>Called when a camp is built and the hero stands in its lobby.</summary>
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

    /// <summary>Also in a camp that stood before, when a lesson has ended there.</summary>
    public void Begin()
    {
        // Who only practised has seen it all.
        if (CanBegin && !_game.Practice.IsUnderWay)
            _game.Run(Co_CampEntrySequence());
    }

    public void WaitForReveal() => WaitsForReveal = true;

    public void Reveal()
    {
        WaitsForReveal = false;
        // Also to whoever still learns his way about the camp, or goes on with a run.
        AccountFlows.SayWhatIsLeft();
    }

    /// <summary>
    /// Under the cover of the way home: the player finds the list of modes as he left it. He never waits long for it.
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

    /// <summary>What was found where the hero comes from.</summary>
    public void ShowFinds(IReadOnlyList<RewardPopup.RewardItemData> finds)
    {
        if (finds.Count == 0)
            return;
        _finds = finds;
        CampArrivalFlowManager.Instance.Enqueue(Step.HiddenMineVisitRewards, Co_CampEntryHiddenMineVisitRewardsStep);
    }

    /// <summary>A lesson has begun, which is enough for one arrival.</summary>
    public void NotifyMandatoryTutorialStartedAtCamp()
    {
        Packages.BlockByLesson();
        News.Open();
    }

    /// <summary>Nothing of it belongs to another scene.</summary>
    internal void Forget()
    {
        WaitsForReveal = false;
        SuppressesGift = false;
        SuppressesNotice = false;
        _finds = null;
        Packages.ForgetCandidates();
        Hold.Drop();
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

    /// <summary>The hero goes before everything was shown.</summary>
    internal void Cancel()
    {
        _finds = null;
        Packages.ForgetCandidates();
        Hold.Drop();
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        hub.CloseTutorialContentsOpenPopup();
        hub.rewards.Withdraw();
        Game.Find<IDailyGifts>()?.Close();
        Game.Find<INoticeBoard>()?.Close();
        LimitedPackageCampService.Offers.ClosePopup();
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
            // The steps of another camp, which was built just before, serve this one too.
            if (!IsUnderWay && hold == Hold.Generation && CanBegin)
                yield return Co_CampEntrySequenceCore(showsGift, showsNotice);
            while (IsUnderWay)
                yield return null;
        }
        finally
        {
            // The steps let him go. Whatever went wrong there, he can walk now.
            if (hold == Hold.Generation && Hold.IsHeld)
                Hold.Drop();
        }
    }

    IEnumerator Co_CampEntrySequenceCore(bool showsGift, bool showsNotice)
    {
        _isUnderWay = true;
        try
        {
            CampArrivalFlowManager queue = CampArrivalFlowManager.Instance;
            Gifts.BeginArrival();
            BorderBlockadeService.Instance.WarmupOverview();
            bool isFirst = !queue.HasOutstandingSteps;
            Hold.WaitsForOffer = true;
            queue.Enqueue(Step.ContentUnlock, Introductions.Co_RunPendingCampContentUnlockPopups);
            queue.Enqueue(Step.BossBlessingUnlock, _bossBlessings.Co_ReconcileBossBlessingsAtCamp);
            queue.Enqueue(Step.DailyAttendance, () => Gifts.Co_CampEntryAttendanceStep(showsGift));
            queue.Enqueue(Step.Notice, () => Co_CampEntryNoticeStep(showsNotice));
            ResonanceStones.LayAfterArrival();
            // Last, since a shop that fails must not take the others with it.
            PackageSteps.Sync? offers = Packages.Prepare(isFirst);
            queue.Enqueue(Step.LimitedPackage, () => Packages.Co_CampEntryLimitedPackageStep(offers));
            queue.Enqueue(Step.LimitedPackageAutoPopup, Packages.Co_CampEntryLimitedPackageAutoPopupStep);
            while (!queue.IsIdle)
                yield return null;
        }
        finally
        {
            _isUnderWay = false;
        }
    }

    /// <summary>
    /// News open by themselves once in each start of the program, however often the hero comes home or the game begins
    /// anew.
    /// </summary>
    IEnumerator Co_CampEntryNoticeStep(bool showsNotice)
    {
        AccountPassage passage = Game.Own<AccountPassage>();
        INoticeBoard? board = showsNotice && !passage.HasOpenedNews && News.MayOpen ? Game.Find<INoticeBoard>() : null;
        try
        {
            if (board is null)
                yield break;
            yield return Wait.While(static () => NewThings.IsPlayerBusy);
            passage.HasOpenedNews = true;
            News.Open();
            yield return board.Co_OpenAutomaticallyAndWaitUntilClosed();
        }
        finally
        {
            Hold.Release();
        }
        // What is told now lies over the camp, and he walks on below it.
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
            // Later they would take a press that is meant for the list.
            OpenFinds();
        }
        finally
        {
            onReady();
        }
    }

    /// <summary>False when nothing was found, or he has seen it.</summary>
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
