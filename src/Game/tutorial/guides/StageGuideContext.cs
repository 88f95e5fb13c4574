/// <summary>
/// The situation in which a guide may begin: where the hero is, whose save it is, and what else the player is shown.
/// </summary>
public record struct StageGuideContext
{
    // The place.
    public StageType stage;
    public GameModeType gameMode;
    public bool hasCampaignRoute;
    public string? chapterId;
    public CampaignDifficulty difficulty;
    public int stageIndex,
        floorInStage;

    // Whose run it is. The scopes are the records themselves, so that a save that was loaded again counts as another
    // one.
    public string? runId,
        ownerUid;
    public object? activeRunScope,
        saveScope;

    // What speaks already, or holds the game up.
    public bool tutorialSequenceRunning,
        standaloneGuideActive,
        stageGuideRunning,
        transitioning,
        popupOpen,
        timePaused;

    // What must be there.
    public bool hostActive,
        runReady,
        playerReady,
        uiReady,
        saveReady;

    public static StageGuideContext Capture(TutorialManager lessons, int floor)
    {
        GameManager game = GameManager.Instance;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isInRun = game.CurrentState == GameManager.GameState.InRun;
        CampaignStageRoute? route = null;
        if (save.IsInitialized)
            CampaignProgressService.TryResolveAnalyticsStageRoute(
                save.CurrentGameMode,
                isInRun,
                save.ActiveRun,
                out route
            );
        return new()
        {
            stage = save.CurrentStage,
            gameMode = save.CurrentGameMode,
            hasCampaignRoute = route is not null,
            chapterId = route?.chapterId,
            difficulty = route?.difficulty ?? CampaignDifficulty.Normal,
            stageIndex = route?.stageIndex ?? -1,
            floorInStage = floor,
            runId = save.ActiveRun.runId,
            activeRunScope = save.ActiveRun,
            ownerUid = save.StageGuideAccountScopeUid,
            saveScope = save.Local,
            tutorialSequenceRunning = lessons.CurrentStep != TutorialStepType.None || lessons.HasRoutine,
            standaloneGuideActive = lessons.Screen.IsStandaloneGuideActive,
            stageGuideRunning = lessons.Guides.IsRunning,
            transitioning = game.onTransition,
            popupOpen = game.onPopupOpen,
            timePaused = lessons.Clock.Scale <= 0,
            hostActive = lessons.IsActive,
            runReady = isInRun && save.ActiveRun is { runInProgress: true, runId.Length: > 0 },
            playerReady = game.ActivePlayer is { IsDie: false },
            uiReady = LessonScreen.BlockerOrNone is not null,
            saveReady = save.CanSave,
        };
    }
}
