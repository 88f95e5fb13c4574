using Engine;

/// <summary>
/// Owns all that is kept of a player, and the run as it is played. This file holds what everybody asks for; loading, repairs,
/// writing, the run and the records have files of their own.
/// </summary>
public partial class SaveLoadDataManager : Singleton<SaveLoadDataManager>
{
    readonly WireJson _json = new();

    public GameSaveData CurrentGameData { get; private set; } = CreateDefaultGameData();

    public ServerAuthorityData Server => CurrentGameData.server;
    public PersistentData Persistent => CurrentGameData.persistent;
    public ActiveRunData ActiveRun => CurrentGameData.activeRun;

    /// <summary>What stays on this device.</summary>
    public LocalData Local => CurrentGameData.local;

    public ProgressSave Progress => ActiveRun.progress;
    public PlayerSave Player1 => ActiveRun.player;
    public GameModeType CurrentGameMode => Progress.gameMode;
    public StageType CurrentStage => Progress.currentStage;
    public int CurrentStageIndex => Progress.currentStageIndex;
    public int CurrentFloorInStage => Progress.currentFloorInStage;

    /// <summary>The save was loaded and repaired. Requests before that are dropped, or defaults would replace the file.</summary>
    public bool IsInitialized { get; private set; }

    /// <summary>
    /// While a scene is put together, the model is half old and half new and must not reach the file. Whoever sets it takes it
    /// back on every way out, failures too, or nothing is saved for the rest of the session.
    /// </summary>
    public bool IsAutoCommitSuppressed { get; private set; } = true;

    bool CanSave => IsInitialized && !IsAutoCommitSuppressed;

    /// <summary>Raised when the save of this game has been loaded.</summary>
    public static event Action? OnInitialized
    {
        add => Listeners.Initialized += value;
        remove => Listeners.Initialized -= value;
    }

    static InitializedListeners Listeners
    {
        get
        {
            if (Game.Find<InitializedListeners>() is { } known) return known;
            var listeners = new InitializedListeners();
            Game.Current.Add(listeners);
            return listeners;
        }
    }

    protected override void Created()
    {
        base.Created();
        if (IsAlive) Game.Application.Quitting += SaveToDisk;
    }

    protected override void Destroyed()
    {
        // Left to the end of the game, it would put this old state over that of the next manager.
        Game.Application.Quitting -= SaveToDisk;
        if (_isSavePending) _ = SaveToDisk();
        base.Destroyed();
    }

    public void SetAutoCommitSuppressed(bool on) => IsAutoCommitSuppressed = on;

    /// <summary>The section as it is; every section and list of it is always there.</summary>
    public LocalData EnsureLocalData() => Local;

    T Copy<T>(T record) where T : class => _json.Copy(record);

    /// <summary>Listeners outlive the manager, which may be made after them.</summary>
    sealed class InitializedListeners
    {
        public Action? Initialized;
    }
}
