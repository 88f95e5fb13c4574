using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>Begins the stages of a run, whatever started it.</summary>
public sealed class StageStart(GameManager game)
{
    /// <summary>Whether the player is told of each when the first room of the stage starts.</summary>
    bool _tellsBoost,
        _tellsAdvantage;

    /// <summary>Builds the stage. Its first room is entered by <see cref="SavedRoom.Enter"/>.</summary>
    public void Begin(StageType stageType)
    {
        game.RunEnd.Forget();
        StageManager.Instance.BeginStage(stageType);
        Pin(stageType, "StageFlow_BeginNewStage");
        RunEvents.TellStart(stageType);
        if (!game.IsCharacterPracticeActive)
            LimitedPackageCampService.NotifyStepUpUsageRunStarted(stageType);
        _tellsAdvantage = game.RefreshRecommendedPowerDamageReduction(game.ActivePlayer, stageType);
        _tellsBoost = ActionSpeedBoostManager.IsBoostActive();
        MakePopups();
    }

    /// <summary>
    /// Makes the popups that open in the middle of play. That takes a moment, which the cover hides now.
    /// </summary>
    public static void MakePopups()
    {
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        popups.GetPopup<BlessBingoPopup>();
        popups.GetPopup<ResurrectPopupUI>();
        popups.GetPopup<NPCShopPopupUI>();
        popups.GetPopup<KarmaSelectUI>().Rehearse();
    }

    /// <summary>
    /// Remembers on which stage a normal run began. What was remembered stays, whatever is cleared meanwhile.
    /// </summary>
    /// <param name="source">Only written into the log.</param>
    public static void Pin(StageType target, string source)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CurrentGameMode != GameModeType.Normal)
            return;
        StageManager stage = StageManager.Instance;
        int upcoming = stage.GetUpcomingRunStartGlobalIndex();
        if (save.ActiveRun.normalStageIndex < 0)
            save.ActiveRun.normalStageIndex = upcoming;
        bool matches = target == StageType.None || (stage.Settings.OfRun?.stageType ?? target) == target;
        Log.Info(
            $"[RunStartAnchor] pin source={source} targetStage={target} "
                + $"pinnedIndex={save.ActiveRun.normalStageIndex} upcomingIndex={upcoming} "
                + $"serverHnsc={save.Server.highestNormalStageCleared} targetMatchesAnchor={matches}"
        );
    }

    /// <summary>The board of a run that begins has its curses, whether the camp has rolled them or not.</summary>
    public void LayCurses()
    {
        if (TutorialManager.Instance.IsTutorialActive)
            return;
        BingoManager board = BingoManager.Instance;
        game.CampBlessings.FitBoardToRun(SaveLoadDataManager.Instance, board);
        board.Curses.EnsureCursedSlotsInitializedIfEmpty(BoardCurses.UsualNumber, notifyBoardUpdated: true);
        board.Curses.ReconcileStartingCurseReductionForCurrentCamp();
    }

    /// <summary>Shows the stage on the world map until the player goes on.</summary>
    public static IEnumerator Co_ShowOnMap(StageType stage, Action? then)
    {
        WorldMapPopupUI map = TransitionCanvasManager.Instance.worldMapUI;
        map.Open();
        if (
            SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Classic
            || !map.FocusCampaignStage(stage, animate: true)
        )
            map.FocusStage(stage);
        while (map.Object.IsActive)
            yield return null;
        then?.Invoke();
    }

    /// <summary>What the hero should know before his first fight here.</summary>
    public void TellNotices()
    {
        bool boost = _tellsBoost && ActionSpeedBoostManager.IsBoostActive();
        bool advantage = _tellsAdvantage;
        _tellsBoost = false;
        _tellsAdvantage = false;
        if (boost || advantage)
            PopupCanvasManager.Instance.banners.ShowDungeonEntry(boost, advantage);
    }
}
