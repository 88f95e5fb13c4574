/// <summary>Where the hero is, whose save it is, and what else wants the player's eyes.</summary>
public record struct StageGuideContext
{
    public StageType stage;
    public GameModeType gameMode;
    public bool hasCampaignRoute;
    public string chapterId;
    public CampaignDifficulty difficulty;
    public int stageIndex,
        floorInStage;
    public string runId,
        ownerUid;

    /// <summary>The very records: a save that was read anew is another one.</summary>
    public object? activeRunScope,
        saveScope;

    public bool tutorialSequenceRunning,
        standaloneGuideActive,
        stageGuideRunning,
        transitioning,
        popupOpen,
        timePaused,
        hostActive,
        runReady,
        playerReady,
        uiReady,
        saveReady;
}
