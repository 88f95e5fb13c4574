using System.Globalization;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.IAP;

/// <summary>
/// Leads to all that is kept of a player, and to the run in play. Loads the save and knows when it may be written. The
/// code for each record stands with its subject: <see cref="NewEquipment"/>, <see cref="Wallet"/> and the others below.
/// </summary>
public partial class SaveLoadDataManager : Singleton<SaveLoadDataManager>
{
    public const string FileName = "gameSave.json";

    readonly GameSaveWriter _writer;

    /// <summary>Until a save is loaded, and when <see cref="SetAutoCommitSuppressed"/> says so.</summary>
    bool _isSwitchedOff = true;
    int _holds;

    public SaveLoadDataManager()
    {
        Trouble = new(this);
        _writer = new(this, Text, Trouble);
        Checkpoints = new(this, Text);
        Live = new(this);
        Camp = new(this, Text);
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
        Guides = new(this);
        FirstCamp = new(this);
        ChosenHero = new(this);
        Supports = new(this);
        CampPriorities = new(this);
        Discoveries = new(this);
    }

    // The save.

    /// <summary>One for all saves of a game, since it remembers what a newer version has written into them.</summary>
    public SaveText Text { get; } = new();

    public GameSaveData CurrentGameData { get; private set; } = NewSave.Create();

    public ServerAuthorityData Server => CurrentGameData.server;
    public ActiveRunData ActiveRun => CurrentGameData.activeRun;

    /// <summary>Records that stay on this device.</summary>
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
    public SaveTrouble Trouble { get; }
    public ConsumableHealth EatenHealth { get; }

    // The account.

    public Wallet Wallet { get; }
    public Belongings Belongings { get; }
    public GemPacks GemPacks { get; }
    public ChosenHero ChosenHero { get; }
    public HeroSupports Supports { get; }
    public BestFloors BestFloors { get; }
    public RaidBests Raids { get; }
    public SeenGuides Guides { get; }
    public FirstCamp FirstCamp { get; }

    // What the camp's buttons mark as new.

    public NewMarks NewEquipment { get; } = new();
    public NewMarks NewStones { get; } = new(CampPinTarget.StoneInventory);
    public NewMarks NewItems { get; } = new(CampPinTarget.CollectionInventory);
    public NewMarks EquipmentToMerge { get; } = new();
    public SeenDungeons SeenDungeons { get; } = new();
    public SeenBanners SeenBanners { get; } = new();

    /// <summary>
    /// Whether a save was loaded, even if it could not be repaired. Until then nothing is saved, or a new save would
    /// replace the file.
    /// </summary>
    public bool IsInitialized { get; private set; }

    /// <summary>
    /// True while the save in memory must not reach the file. There are five reasons, and none ends another: no save is
    /// loaded yet; a change is half done (<see cref="HoldBack"/>); an interrupted run waits for the player's answer, or
    /// is about to be built (<see cref="Continues.InFile"/>); something is played with a copy of the run
    /// (<see cref="RunCheckpoints.IsAside"/>); another game begins (<see cref="HoldBackForGood"/>).
    /// </summary>
    public bool IsAutoCommitSuppressed => Checkpoints.IsAside || IsHeldBack;

    public bool CanSave => IsInitialized && !IsAutoCommitSuppressed;

    /// <summary>
    /// Like <see cref="CanSave"/>, but also true while something is played with a copy of the run. The file then gets
    /// the run that was set aside.
    /// </summary>
    public bool CanSaveLast => IsInitialized && !IsHeldBack;

    bool IsHeldBack => _isSwitchedOff || _holds > 0 || Continues.InFile is not null;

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
        Game.Rests += _writer.HandOver;
    }

    protected override void Destroyed()
    {
        // Otherwise the writer would still put this old save over that of the next manager.
        Game.Application.Quitting -= _writer.FinishForGood;
        Game.StepBegins -= _writer.HandOver;
        Game.Rests -= _writer.HandOver;
        _ = SaveToDisk();
        _writer.HandOver();
        base.Destroyed();
    }

    /// <summary>
    /// For others who build on this game. What holds saving back in the game itself stays as it is. A save that is
    /// loaded and a run that begins take it back, too.
    /// </summary>
    public void SetAutoCommitSuppressed(bool on) => _isSwitchedOff = on;

    /// <summary>Until it is disposed, nothing is saved unless <see cref="SaveGame"/> is called.</summary>
    public IDisposable HoldBack() => new Hold(this);

    /// <summary>Called when another game begins, whose save this one must not write over. Nothing ends it.</summary>
    public void HoldBackForGood() => _holds++;

    // Loading.

    public void InitializeFromLocal()
    {
        LoadGame();
        MarkInitialized();
        Game.Own<InitializedListeners>().Initialized.Tell("save", nameof(OnInitialized));
    }

    /// <summary>
    /// Reads the newest whole file, or begins with a new save. A damaged file is set aside under another name before
    /// anything can be written over it.
    /// </summary>
    public void LoadGame()
    {
        _writer.HandOver();
        LocalSaveWriter file = LocalSaveWriter.Instance;
        SaveAndText? found = FindOwn(file);
        // Otherwise the old run would come into this save, also one that waits for the player's answer.
        Checkpoints.Forget();
        Continues.Forget();
        CurrentGameData = found?.Save ?? NewSave.Create();
        _writer.Rehearse(found?.Text).Watch("rehearsing a save");
        Trouble.TellDamage(file, isLost: found is null);
        bool isNewPlayer = found is null && !file.WasDamaged;
        if (!isNewPlayer)
            BringUpToDate();
    }

    /// <summary>Called when another save has been put in place, from the file or from the server.</summary>
    public void MarkInitialized()
    {
        try
        {
            Repair();
            Live.Load();
        }
        finally
        {
            // Also after a failure, or nothing would be saved for the rest of the session.
            _isSwitchedOff = false;
            IsInitialized = true;
        }
        Checkpoints.Capture();
        PreferredLanguage.ApplyTo(Local);
    }

    /// <summary>Writes into the save that it belongs to this account.</summary>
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

    /// <param name="immediate">False to save soon, together with further changes.</param>
    public void SaveCheckpoint(SaveMode mode, bool immediate)
    {
        if (!CanSave)
            return;
        bool bringsUpToDate = mode switch
        {
            SaveMode.RuntimeAlways => true,
            SaveMode.AutoRuntimeIfInRun => CurrentStage != StageType.Tutorial,
            _ => false,
        };
        if (bringsUpToDate && Checkpoints.IsGatewayOpen && Checkpoints.CanRunBeContinued)
            Live.Commit();
        else if (bringsUpToDate && Camp.IsHere)
            Camp.Commit();
        if (immediate)
            SaveGame();
        else
            _writer.SaveSoon();
    }

    /// <summary>Saves a change of the account. The run in the save stays as it is.</summary>
    public void SaveAccountSoon() => SaveCheckpoint(SaveMode.MetaOnly, immediate: false);

    /// <summary>
    /// Saves even when <see cref="CanSave"/> is false. Most callers want <see cref="SaveCheckpoint"/>, which asks
    /// first.
    /// </summary>
    public void SaveGame() => _writer.SaveNow();

    /// <summary>
    /// Writes all changes, and ends when they are on the disk; false when the newest save isn't. Must be waited for
    /// before the server learns of something that the save must hold.
    /// </summary>
    public Task<bool> SaveToDisk() => _writer.Finish();

    /// <summary>A copy of exactly what a save would write now.</summary>
    public GameSaveData CreateGameDataSnapshot() => CloneGameDataSnapshot(Checkpoints.ToKeep());

    /// <summary>A whole copy, which shares nothing with its source.</summary>
    public GameSaveData CloneGameDataSnapshot(GameSaveData source) => Text.Read(Text.Write(source));

    /// <summary>Replaces the save. The live run and the file stay as they are.</summary>
    public void RestoreGameDataSnapshot(GameSaveData? snapshot, bool validate)
    {
        if (snapshot is null)
            return;
        GameSaveData before = CurrentGameData;
        CurrentGameData = CloneGameDataSnapshot(snapshot);
        PlayTime.Preserve(before, CurrentGameData);
        StageBossKillService.PreserveObservedKill(before.activeRun, CurrentGameData.activeRun);
        // No checkpoint is made, since the live run is still the old one and must not get into the restored save.
        Checkpoints.KeepAsSaved();
        if (validate)
            Repair();
    }

    /// <summary>
    /// Called when another account begins to play here. The save of the one before stays on this device.
    /// </summary>
    /// <exception cref="IOException">The disk refuses it, and the old save is still played.</exception>
    public void ChangeOwner(string uid)
    {
        SaveGame();
        _writer.HandOver();
        if (!LocalSaveWriter.Instance.Change(LocalOwnerUid, uid))
            throw new IOException($"{FileName} can't be read, so it can't be put aside either.");
        LoadGame();
    }

    /// <summary>
    /// Puts a save in place that was merged with the one here. The live run stays as it is, so the game has to begin
    /// anew.
    /// </summary>
    public void Replace(GameSaveData merged)
    {
        CurrentGameData = merged;
        Continues.Forget();
        Checkpoints.KeepAsSaved();
        Repair();
        PreferredLanguage.ApplyTo(Local);
    }

    /// <summary>Deletes the file too.</summary>
    public void ResetLocalToDefault(bool validate, bool writeToDisk)
    {
        _writer.Delete();
        CurrentGameData = NewSave.Create();
        // Otherwise the old run would come back with the next save.
        Checkpoints.Forget();
        Continues.Forget();
        if (validate)
            Repair();
        if (writeToDisk)
            SaveGame();
    }

    /// <summary>
    /// Reads the save of the account that is signed in; null when it has none here. Each account that has played on
    /// this device has a file of its own, so the right one may have to be put in place first.
    /// </summary>
    SaveAndText? FindOwn(LocalSaveWriter file)
    {
        SaveAndText? found = file.Read(Read);
        if (Game.Find<IdentityService>() is not { } players)
            return found;
        string owner = found?.Save.local.lastKnownFirebaseUid ?? "";
        bool isElsewhere = found is null ? !file.WasDamaged : players.IsAway(owner);
        return isElsewhere && file.Change(owner, players.CurrentUser?.UserId) ? file.Read(Read) : found;

        SaveAndText? Read(string text) => Text.TryRead(text) is { } save ? new(save, text) : null;
    }

    /// <summary>Takes over what older versions kept elsewhere, and wakes the notices.</summary>
    void BringUpToDate()
    {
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
        FCMManager.Instance.RequestPushDeliverySync();
    }

    void Repair()
    {
        if (!SaveRepairs.Repair(CurrentGameData))
            Checkpoints.Forget();
    }

    /// <summary>The date in the player's own time zone.</summary>
    string Today => Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    sealed record SaveAndText(GameSaveData Save, string Text);

    sealed class Hold : IDisposable
    {
        readonly SaveLoadDataManager _save;

        public Hold(SaveLoadDataManager save)
        {
            _save = save;
            save._holds++;
        }

        public void Dispose() => _save._holds--;
    }

    /// <summary>
    /// The listeners of <see cref="OnInitialized"/>. They may subscribe before there is a manager, and outlive it.
    /// </summary>
    sealed class InitializedListeners
    {
        public Action? Initialized;
    }
}
