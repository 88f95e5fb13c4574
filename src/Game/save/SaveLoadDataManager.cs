using System.Globalization;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.IAP;

/// <summary>
/// The door to all that is kept of a player, and to the run as it is played. It loads the save and knows when it may be
/// written. What is done with a record stands with its subject: <see cref="NewEquipment"/>, <see cref="Wallet"/> and
/// the others below.
/// </summary>
public partial class SaveLoadDataManager : Singleton<SaveLoadDataManager>
{
    public const string FileName = "gameSave.json";

    readonly SaveText _text = new();
    readonly GameSaveWriter _writer;

    public SaveLoadDataManager()
    {
        _writer = new(this, _text);
        Checkpoints = new(this, _text);
        Live = new(this);
        Camp = new(this, _text);
        Blessings = new(this);
        Identity = new(this);
        Continues = new(this);
        Copies = new(this);
        Wallet = new(this);
        Belongings = new(this);
        GemPacks = new(this);
        EatenHealth = new(this);
        BestFloors = new(this);
        Raids = new(this);
        DailyTasks = new(this);
        Guides = new(this);
        ChosenHero = new(this);
        Supports = new(this);
        CampPriorities = new(this);
        Discoveries = new(this);
    }

    // The save.

    public GameSaveData CurrentGameData { get; private set; } = NewSave.Create();

    public ServerAuthorityData Server => CurrentGameData.server;
    public ActiveRunData ActiveRun => CurrentGameData.activeRun;

    /// <summary>What stays on this device.</summary>
    public LocalData Local => CurrentGameData.local;

    public ProgressSave Progress => ActiveRun.progress;
    public PlayerSave Player1 => ActiveRun.player;
    public GameModeType CurrentGameMode => Progress.gameMode;
    public StageType CurrentStage => Progress.currentStage;
    public int CurrentStageIndex => Progress.currentStageIndex;
    public int CurrentFloorInStage => Progress.currentFloorInStage;

    // The run.

    /// <summary>The run in progress as it is played.</summary>
    public RunRuntime Runtime => Live.Runtime;

    public LiveRun Live { get; }
    public RunIdentity Identity { get; }
    public Continues Continues { get; }
    public RunCheckpoints Checkpoints { get; }
    public CampPreparation Camp { get; }
    public BlessingRecords Blessings { get; }
    public CampPriorities CampPriorities { get; }
    public SaveCopies Copies { get; }
    public ConsumableHealth EatenHealth { get; }

    // The account.

    public Wallet Wallet { get; }
    public Belongings Belongings { get; }
    public GemPacks GemPacks { get; }
    public DailyTasks DailyTasks { get; }
    public ChosenHero ChosenHero { get; }
    public HeroSupports Supports { get; }
    public BestFloors BestFloors { get; }
    public RaidRecords Raids { get; }
    public SeenGuides Guides { get; }

    // What the camp's buttons mark as new.

    public NewMarks NewEquipment { get; } = new();
    public NewMarks NewStones { get; } = new(CampPinTarget.StoneInventory);
    public NewMarks NewItems { get; } = new(CampPinTarget.CollectionInventory);
    public NewMarks EquipmentToMerge { get; } = new();
    public SeenDungeons SeenDungeons { get; } = new();
    public SeenBanners SeenBanners { get; } = new();

    /// <summary>
    /// The save was loaded and repaired. Requests before that are dropped, or defaults would replace the file.
    /// </summary>
    public bool IsInitialized { get; private set; }

    /// <summary>
    /// While a scene is put together, the model is half old and half new and must not reach the file. Whoever sets it
    /// takes it back on every way out, failures too, or nothing is saved for the rest of the session.
    /// </summary>
    public bool IsAutoCommitSuppressed { get; private set; } = true;

    public bool CanSave => IsInitialized && !IsAutoCommitSuppressed;

    /// <summary>Raised when the save of this game has been loaded.</summary>
    public static event Action? OnInitialized
    {
        add => Game.Own<InitializedListeners>().Initialized += value;
        remove => Game.Own<InitializedListeners>().Initialized -= value;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Application.Quitting += _writer.FinishForGood;
        Game.StepBegins += _writer.HandOver;
    }

    protected override void Destroyed()
    {
        // Left to the end of the game, it would put this old state over that of the next manager.
        Game.Application.Quitting -= _writer.FinishForGood;
        Game.StepBegins -= _writer.HandOver;
        _ = SaveToDisk();
        _writer.HandOver();
        base.Destroyed();
    }

    public void SetAutoCommitSuppressed(bool on) => IsAutoCommitSuppressed = on;

    // Loading.

    public void InitializeFromLocal()
    {
        LoadGame();
        MarkInitialized();
        foreach (Action listener in Game.Own<InitializedListeners>().Initialized?.GetInvocationList() ?? [])
            try
            {
                listener();
            }
            catch (Exception problem)
            {
                Log.Error("[save] a listener of OnInitialized failed", problem);
            }
    }

    /// <summary>
    /// Reads the newest whole file, or begins with a new save. A damaged file is set aside under another name before
    /// anything can be written over it.
    /// </summary>
    public void LoadGame()
    {
        string? text = null;
        _writer.HandOver();
        LocalSaveWriter file = LocalSaveWriter.Instance;
        GameSaveData? read = Read();
        // Each account that has played on this device has a save of its own.
        string owner = read?.local.lastKnownFirebaseUid ?? "";
        if (
            Game.Find<IdentityService>() is { } players
            && (read is null ? !file.WasDamaged : players.IsAway(owner))
            && file.Change(owner, players.CurrentUser?.UserId)
        )
            read = Read();
        Checkpoints.Forget();
        CurrentGameData = read ?? NewSave.Create();
        _writer.Rehearse(text).Watch("rehearsing a save");
        TellDamage(file, isLost: read is null);
        if (read is null && !file.WasDamaged)
            return;

        try
        {
            LimitedPackagePopupPreferences.MigrateLegacy(Local, Today);
            Local.limitedPackageAutoPopupSuppressToday = [];
        }
        catch (Exception problem)
        {
            Log.Warning($"[save] Limited package popup preference migration skipped. {problem.Message}");
        }
        PushNotificationConsent.FlushPendingIfAny();
        FCMManager.InstanceOrNone?.RequestPushDeliverySync();

        GameSaveData? Read() =>
            file.Read(json =>
            {
                GameSaveData? save = _text.TryRead(json);
                if (save is not null)
                    text = json;
                return save;
            });
    }

    /// <summary>For a save that was put in place by other means than the file.</summary>
    public void MarkInitialized()
    {
        try
        {
            Repair();
            Live.Load();
        }
        finally
        {
            // Whatever went wrong, the rest of the session is saved.
            IsAutoCommitSuppressed = false;
            IsInitialized = true;
        }
        Checkpoints.Capture();
        PreferredLanguage.ApplyTo(Local);
    }

    /// <summary>The save belongs to this account from now on.</summary>
    public void StampLocalOwnerUid(string? uid, bool writeToDisk)
    {
        if (string.IsNullOrEmpty(uid) || Local.lastKnownFirebaseUid == uid)
            return;
        Local.lastKnownFirebaseUid = uid;
        if (writeToDisk)
            SaveGame();
    }

    public void IncrementLaunchCountOncePerProcess()
    {
        AnalyticsJournal journal = AnalyticsJournal.Instance;
        if (journal.WasLaunchCounted)
            return;
        journal.WasLaunchCounted = true;
        Local.launchCountToday = Local.lastLaunchCounterResetDate == Today ? Local.launchCountToday + 1 : 1;
        Local.lastLaunchCounterResetDate = Today;
        Local.launchCountTotal++;
        SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    // Saving.

    /// <param name="immediate">Now; otherwise soon, together with what else changes until then.</param>
    public void SaveCheckpoint(SaveMode mode, bool immediate)
    {
        if (!CanSave)
            return;
        if (mode == SaveMode.RuntimeAlways || mode == SaveMode.AutoRuntimeIfInRun && CurrentStage != StageType.Tutorial)
        {
            if (Checkpoints.IsGatewayOpen && Checkpoints.CanRunBeContinued)
                Live.Commit();
            else if (Camp.IsHere)
                Camp.Commit();
        }
        if (immediate)
            SaveGame();
        else
            _writer.SaveSoon();
    }

    /// <summary>After a change of the account, which leaves the run in the save as it is.</summary>
    public void SaveAccountSoon(bool isWanted = true)
    {
        if (isWanted)
            SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    /// <summary>
    /// Asks for no permission: callers look at <see cref="CanSave"/> themselves, or call <see cref="SaveCheckpoint"/>.
    /// </summary>
    public void SaveGame() => _writer.SaveNow();

    /// <summary>
    /// Writes what still waits and ends when all is on the disk; false when the newest save is not. Wait for it
    /// before the server learns of something that the save must hold.
    /// </summary>
    public Task<bool> SaveToDisk() => _writer.Finish();

    /// <summary>A copy of exactly what a save would write now.</summary>
    public GameSaveData CreateGameDataSnapshot() => CloneGameDataSnapshot(Checkpoints.ToKeep());

    /// <summary>Shares nothing with its source.</summary>
    public GameSaveData CloneGameDataSnapshot(GameSaveData source) => _text.Read(_text.Write(source));

    /// <summary>Neither touches the live run nor writes the file.</summary>
    public void RestoreGameDataSnapshot(GameSaveData? snapshot, bool validate)
    {
        if (snapshot is null)
            return;
        GameSaveData before = CurrentGameData;
        CurrentGameData = CloneGameDataSnapshot(snapshot);
        PlayTime.Preserve(before, CurrentGameData);
        StageBossKillService.PreserveObservedKill(before.activeRun, CurrentGameData.activeRun);
        // Not a checkpoint: the live run is still the one from before and must not get into the restored save.
        Checkpoints.KeepAsSaved();
        if (validate)
            Repair();
    }

    /// <summary>
    /// Somebody else plays here from now on. The save of whoever did before waits for him on this device.
    /// </summary>
    public void ChangeOwner(string uid)
    {
        SaveGame();
        _writer.HandOver();
        LocalSaveWriter.Instance.Change(LocalOwnerUid, uid);
        LoadGame();
    }

    /// <summary>
    /// Merges the server's copy with the save of this device: see <see cref="SaveMerge"/>. The live run stays as it is,
    /// so whoever plays begins anew.
    /// </summary>
    /// <returns>False, and nothing has changed, for a text that holds no save.</returns>
    public bool OverwriteFromCloudJson(string? json, bool saveToDisk, bool preservePendingLimitedPackageNormalRunEnd)
    {
        if (string.IsNullOrWhiteSpace(json))
            return false;
        // With the run that waits for its player: in its place a camp is played.
        GameSaveData current = Checkpoints.ToKeep();
        if (SaveMerge.Read(_text, json, current) is not { } copy)
            return false;
        CurrentGameData = SaveMerge.MergeIncomingSnapshotWithAuthorityGuard(
            current,
            copy,
            preservePendingLimitedPackageNormalRunEnd
        );
        Continues.Forget();
        Checkpoints.KeepAsSaved();
        Repair();
        PreferredLanguage.ApplyTo(Local);
        if (saveToDisk)
            SaveGame();
        return true;
    }

    /// <summary>Deletes the file too.</summary>
    public void ResetLocalToDefault(bool validate, bool writeToDisk)
    {
        _writer.Delete();
        CurrentGameData = NewSave.Create();
        // The old run would come back with the next save.
        Checkpoints.Forget();
        if (validate)
            Repair();
        if (writeToDisk)
            SaveGame();
    }

    void TellDamage(LocalSaveWriter file, bool isLost)
    {
        if (file.WasDamaged)
        {
            Log.Error($"[save] Load failed. Using {(isLost ? "default data" : "the save before it")}.");
            _writer.Tell(isLost ? "save.lost" : "save.damaged");
        }
        else if (file.IsRefused)
            _writer.Tell("program.unreadable", Game.Of<IFiles>().PlaceOf(FileName));
    }

    void Repair()
    {
        if (!SaveRepairs.Repair(CurrentGameData))
            Checkpoints.Forget();
    }

    /// <summary>The player's own date.</summary>
    string Today => Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>Listeners outlive the manager, which may be made after them.</summary>
    sealed class InitializedListeners
    {
        public Action? Initialized;
    }
}
