/// <summary>All that is kept of a player. It isn't written to the disk yet.</summary>
public partial class SaveLoadDataManager : Singleton<SaveLoadDataManager>
{
    public GameSaveData CurrentGameData { get; set; } = new();

    /// <summary>What stays on this device.</summary>
    public LocalData Local
    {
        get => CurrentGameData.local;
        set => CurrentGameData.local = value;
    }

    public ActiveRunData ActiveRun => CurrentGameData.activeRun;
    public StageType CurrentStage => ActiveRun.progress.currentStage;
    public GameModeType CurrentGameMode => ActiveRun.progress.gameMode;

    /// <summary>Only such runs can be continued later.</summary>
    public bool ShouldPersistRunSnapshot() => ActiveRun.runInProgress && CurrentGameMode is (GameModeType.Normal or GameModeType.Classic);

    /// <param name="immediate">Now; otherwise soon, together with what else changes until then.</param>
    public void SaveCheckpoint(SaveMode mode, bool immediate) { }

    /// <summary>The run as it stands at this moment.</summary>
    public void SaveRuntimeCheckpointAtGateway(bool immediate) { }

    public void SyncBlessingsFromPlayer(Player player) { }
    public void SyncRuntimeBingoFromManager() { }
    public void ReapplyConsumableMaxHpBonus(Player player) { }
}

/// <summary>What is brought up to date before the save is written.</summary>
public enum SaveMode
{
    AutoRuntimeIfInRun = 0,
    RuntimeAlways = 1,
    MetaOnly = 2,
}
