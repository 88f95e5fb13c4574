using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The stage in play: its rooms, its floors and how far the hero is. While he is in the camp, <see cref="GetRoom"/>,
/// <see cref="ActiveStageData"/> and the number of floors are the camp's, but <see cref="CurrentFloorIndex"/> and the
/// records of rooms are always the run's. <see cref="BuiltRooms"/> builds the rooms of both.
/// </summary>
public partial class StageManager : Singleton<StageManager>
{
    public const string FirstChapterId = CampaignProgressService.Chapter1Id;

    /// <summary>Cells along each side of a room's square.</summary>
    public const int ROOM_SIZE = 80;
    public const int ClassicSegmentCount = ChallengeRules.Stages;
    public const int ClassicSegmentFloorCount = ChallengeRules.FloorsOfStage;

    StageData? _runStageData;

    // What there is to play, as the content says.

    /// <summary>The stages of the normal mode, counted through in this order.</summary>
    public List<ChapterData> gameChapters = [];
    public CampaignCatalogData? campaignCatalog;
    public List<EventModeLevelTableAsset> eventModeLevelTables = [];
    public List<ChallengeChapterDefinition> challengeChapterDefinitions = [];

    /// <summary>Special maps by their stage and mode.</summary>
    public SpecialMapRegistry specialMapRegistry = new();

    /// <summary>When this is off, requests to save write nothing.</summary>
    public bool autoSaveProgress = true;

    /// <summary>The floors of a stage for which the content names no number.</summary>
    public int fallbackFloorCount = 30;
    public LinearStageRoomRules fallbackRoomRules = LinearStageRoomRules.CreateDefault();

    /// <summary>How often a combat room of the classic challenge hides a secret room.</summary>
    public float challengeSecretCombatChance = 0.3f;

    // In cells.
    public Vector2Int worldGridSize = new(800, 400);
    public Vector2Int secretGridSize = new(160, 80);
    public Vector2Int sideSandboxWorldOrigin = new(880, 0);

    /// <summary>How many rooms beside the floors there is space for.</summary>
    public int reservedSpecialSlotCount = 40;

    public CampaignCatalogData CampaignCatalog => campaignCatalog ??= CampaignCatalogData.LoadDefault();

    public bool IsInCampMode =>
        GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.KarmaShop;

    public GameModeType ActiveGameMode => SaveLoadDataManager.Instance.CurrentGameMode;
    public bool IsClassicModeActive => ActiveGameMode == GameModeType.Classic;

    /// <summary>Any run but an ordinary one.</summary>
    public bool IsCurrentStageEvent =>
        ActiveGameMode != GameModeType.Normal || StageTypeConverter.IsEventStage(GetActiveStageType());

    public StageData? ActiveStageData => IsInCampMode ? Rooms.CampLayout : _runStageData;
    public StageData? CurrentStageData => ActiveStageData;

    /// <summary>Counts from 0.</summary>
    public int CurrentFloorIndex { get; private set; }

    public StageType GetActiveStageType() => SaveLoadDataManager.Instance.CurrentStage;

    public bool TryGetSpecialMap(StageType stageType, [NotNullWhen(true)] out SpecialMapRegistry.Entry? entry) =>
        specialMapRegistry.TryGet(stageType, out entry);

    /// <summary>Only the normal mode chooses among stages, and only the classic one goes on with its run.</summary>
    public void SetSelectedGameMode(GameModeType mode, bool saveImmediately)
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        progress.gameMode = mode;
        if (mode != GameModeType.Normal)
            NormalStages.ClearSelection(saveImmediately: false);
        if (mode == GameModeType.Classic)
            Segments.Prepare();
        else
            progress.classicRun = null;
        Game.Own<PlayedMode>().Forget();
        RequestSave(saveImmediately);
    }

    /// <param name="immediate">Now; otherwise soon, together with what else changes until then.</param>
    public void RequestSave(bool immediate)
    {
        if (autoSaveProgress)
            SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate);
    }

    // The rooms of the stage.

    /// <summary>Null when there is no such floor.</summary>
    public Room? GetRoom(int index) => At(IsInCampMode ? Rooms.Camp : Rooms.Run, index);

    /// <summary>0 is the karma shop, 1 the lobby.</summary>
    public Room? GetCampRoomAtIndex(int index) => At(Rooms.Camp, index);

    /// <summary>What the save remembers of a room begins with its first visit. Null for the camp's.</summary>
    public RoomMinimalSave? FindOrCreateRoomSave(Room? room) =>
        room is null || Rooms.Camp.Contains(room) ? null : EnsureRecord(room);

    // The floors of the stage.

    /// <summary>No other stage follows in this run.</summary>
    public bool IsLastSegment =>
        ClassicRun is not { } run || run.currentSegmentIndex >= ChallengeChapterRuntime.GetSegmentCount(run) - 1;

    /// <summary>The number of rooms in the layout. Before there is one, the number that the definition names.</summary>
    public int GetStageRoomCount(StageData? stage, LinearStageDefinition? definition = null) =>
        stage is { roomSequence.Count: > 0 }
            ? stage.roomSequence.Count
            : Math.Max(
                definition?.defaultFloorCount ?? fallbackFloorCount,
                FewestFloorsOf(definition?.stageType ?? GetActiveStageType())
            );

    public int GetActiveFloorCount(LinearStageDefinition? definition = null) =>
        GetStageRoomCount(ActiveStageData, definition);

    public bool IsLastFloor(int floorIndex) =>
        IsInCampMode && GetActiveStageType() == StageType.Camp
            ? floorIndex > 0
            : floorIndex >= GetActiveFloorCount() - 1;

    /// <summary>Counts from 1, and in the classic challenge on through all of its stages.</summary>
    public int GetDisplayedCurrentFloor() =>
        ClassicRun is { } run
            ? Math.Clamp(
                run.currentSegmentIndex * ClassicSegmentFloorCount + CurrentFloorIndex + 1,
                1,
                ChallengeChapterRuntime.GetTotalFloors(run)
            )
            : CurrentFloorIndex + 1;

    public int GetDisplayedTotalFloors() =>
        ClassicRun is { } run ? ChallengeChapterRuntime.GetTotalFloors(run) : GetActiveFloorCount();

    /// <summary>Moves to a floor of the run, whose stage is known by then; beyond its ends the nearest one.</summary>
    public void SetCurrentFloor(int floorIndex) =>
        CurrentFloorIndex = Math.Clamp(floorIndex, 0, _runStageData!.roomSequence.Count - 1);

    // Beginning a run, and going on with one.

    /// <summary>Begins a stage on its first floor.</summary>
    public void BeginStage(StageType stageType)
    {
        EmptyRun.ForgetSideRooms(SaveLoadDataManager.Instance.Progress);
        TutorialManager.Instance.ClearTriggerLocations();
        LinearStageDefinition definition = Settings.DefinitionOf(stageType);
        LinearStageState row = Saved.EnsureRow(definition);
        row.stageSeed = StageSeeds.Of(stageType, row.stageOrderIndex);
        StageData layout = Saved.Draw(definition, row.stageSeed);
        _runStageData = layout;
        CurrentFloorIndex = 0;
        Saved.Keep(layout, definition);
        if (stageType != StageType.Tutorial)
            RequestSave(immediate: true);
        Rooms.BuildRun(layout);
    }

    /// <summary>Takes stage and floor from the save. Builds no rooms.</summary>
    public void SyncFromProgress()
    {
        if (GetActiveStageType() == StageType.Camp)
            return;
        LinearStageDefinition definition = Settings.DefinitionOf(GetActiveStageType());
        _runStageData = Saved.Load(definition);
        SetCurrentFloor(SaveLoadDataManager.Instance.Progress.currentFloorInStage);
        Saved.Keep(_runStageData, definition);
    }

    /// <summary>Builds the run that the save holds, or the camp if there is none.</summary>
    public void BuildFromSave()
    {
        SyncFromProgress();
        if (GetActiveStageType() == StageType.Camp)
            BuildCamp();
        else
            Rooms.BuildRun(_runStageData!); // Outside of the camp it was read just now.
        RequestSave(immediate: false);
    }

    /// <summary>Gives each floor its place, without building anything there.</summary>
    public void LayRun(StageData stage)
    {
        _runStageData = stage;
        CurrentFloorIndex = 0;
        Rooms.LayRun(stage);
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Content content = Game.Of<Content>();
        specialMapRegistry = content.Get<SpecialMapRegistry>("maps");
        gameChapters = [.. CampaignCatalog.GetChapter(FirstChapterId)!.normalStageBlocks]; // No campaign lacks it.
        eventModeLevelTables = [.. content.All<EventModeLevelTableAsset>()];
        challengeChapterDefinitions = [.. content.All<ChallengeChapterDefinition>()];
    }

    /// <summary>The record of a floor of the run, or of a room beside the floors.</summary>
    internal RoomMinimalSave EnsureRecord(Room room) => Saved.EnsureRecord(room, _runStageData);

    /// <summary>A special map may be one room.</summary>
    internal int FewestFloorsOf(StageType stageType) =>
        TryGetSpecialMap(stageType, out _) ? 1 : LinearStageDefinition.FewestFloors;

    ClassicRunState? ClassicRun => IsClassicModeActive ? SaveLoadDataManager.Instance.Progress.classicRun : null;

    static Room? At(IReadOnlyList<Room> rooms, int index) => index >= 0 && index < rooms.Count ? rooms[index] : null;
}
