using Engine;

/// <summary>
/// Builds what is played: the camp, a stage that begins, and one that goes on. All floors are built together, so that
/// going down is no wait. Rooms that nobody is in are switched off and cost nothing.
/// </summary>
public partial class StageManager
{
    RoomChoices Choices => field ??= new(this);

    /// <summary>The secret room, and the special room that waits.</summary>
    public SideRooms SideRooms => field ??= new(this);

    public int RunRoomCount => _runRooms.Count;

    // The camp.

    /// <summary>The karma shop, and the lobby beside it.</summary>
    public void BuildCamp()
    {
        const int LobbyOfNewcomers = 1,
            LobbyOfTheStage = 2;
        Clear();
        LayCamp([RoomType.KarmaShop, RoomType.Lobby]);
        SaveLoadDataManager.Instance.Progress.currentStage = StageType.Camp;
        bool knowsFire = SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted;
        StageType next = GetUpcomingRunStartStage();
        // Only the first stages can be seen from the camp.
        bool isNear = next is StageType.Prison or StageType.Sewer;
        InstantiateEphemeral(_campRooms[0], StageType.Camp, -1);
        InstantiateEphemeral(
            _campRooms[1],
            isNear ? next
                : knowsFire ? StageType.None
                : StageType.Camp,
            !knowsFire ? LobbyOfNewcomers
                : isNear ? LobbyOfTheStage
                : 0
        );
        EventManager.Instance.OnMapGenerated?.Invoke();
    }

    /// <summary>Without the lobby.</summary>
    public void BuildKarmaShop()
    {
        Clear();
        LayCamp([RoomType.KarmaShop]);
        InstantiateEphemeral(_campRooms[0], StageType.Camp, -1);
    }

    // A run.

    /// <summary>On its first floor.</summary>
    public void BeginStage(StageType stageType)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        EmptyRun.ForgetSideRooms(save.Progress);
        TutorialManager.Instance.ClearTriggerLocations();
        LinearStageDefinition definition = ResolveDefinition(stageType);
        LinearStageState row = RowOf(save.Progress, definition);
        row.stageSeed = StageSeeds.Of(stageType, row.stageOrderIndex);
        _runStageData = DrawStage(save.Progress, definition, row.stageSeed);
        CurrentFloorIndex = 0;
        Persist(save.Progress, definition);
        if (stageType != StageType.Tutorial)
            RequestSave(immediate: true);
        BuildRun(save.Progress, _runStageData);
    }

    /// <summary>Where the save says that the hero is. Builds no rooms.</summary>
    public void SyncFromProgress()
    {
        if (SaveLoadDataManager.Instance.CurrentStage is StageType.Camp)
            return;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        LinearStageDefinition definition = ResolveDefinition(progress.currentStage);
        LinearStageState row = RowOf(progress, definition);
        _runStageData = progress.currentStageData is { roomSequence.Count: > 0 } saved
            ? Copy(saved)
            : DrawStage(progress, definition, row.stageSeed);
        if (_runStageData.stageSeed == 0)
            _runStageData.stageSeed = StagePlan.DrawSeed(row.stageSeed);
        // Records from before rooms knew their stage belong to this one.
        foreach (RoomMinimalSave room in progress.rooms)
            if (room.stageSeed == 0 && room.stageNumber == _runStageData.stageNumber)
                room.stageSeed = _runStageData.stageSeed;
        SetCurrentFloor(progress.currentFloorInStage);
        Persist(progress, definition);
    }

    /// <summary>The run that the save holds; without one the camp.</summary>
    public void BuildFromSave()
    {
        SyncFromProgress();
        if (SaveLoadDataManager.Instance.CurrentStage is not StageType.Camp && _runStageData is { } stage)
            BuildRun(SaveLoadDataManager.Instance.Progress, stage);
        else
            BuildCamp();
        RequestSave(immediate: false);
    }

    /// <summary>Moves to a floor of the run; beyond its ends the nearest one.</summary>
    public void SetCurrentFloor(int floorIndex) =>
        CurrentFloorIndex = Math.Clamp(floorIndex, 0, Math.Max(0, (_runStageData?.roomSequence.Count ?? 0) - 1));

    /// <summary>One room for each floor, without anything in it.</summary>
    public void LayRun(StageData stage)
    {
        _runStageData = stage;
        CurrentFloorIndex = 0;
        EnsureWorldGridReady();
        Lay(_runRooms, stage);
    }

    /// <summary>
    /// A floor or a room beside the floors, in the layout that the run's save knows, or in a new one. False when there
    /// is none.
    /// </summary>
    public bool InstantiateFromSaveOrRandom(Room room)
    {
        TakeDown(room);
        if (Choices.Choose(room) is not { } entry)
            return false;
        StageType theme =
            room.roomType == RoomType.TrialOfBlasphemer
                ? WaveModeManager.Instance.GetSelectedStage()?.Theme ?? StageType.None
                : StageType.None;
        Build(room, entry, theme);
        return true;
    }

    /// <summary>Takes down all that was built. The layouts stay: they say what to build again.</summary>
    public void Clear()
    {
        SlimeTrap.ReleaseAllActivePooledInstances();
        foreach (Room room in _campRooms)
            TakeDown(room);
        foreach (Room room in _runRooms)
            TakeDown(room);
        SideRooms.TearDown(clearProgress: false);
        _campRooms.Clear();
        _runRooms.Clear();
        GridRepository.Instance.ClearSideSandbox();
    }

    internal void TakeDown(Room room)
    {
        if (room.instantiatedRoom is not { IsAlive: true } built)
            return;
        using (SideRoomTeardownScope(room.roomType))
        {
            if (built.Get<RoomController>() is { } controller)
            {
                controller.DeactivateRoom();
                controller.CleanupGridRefs();
            }
            built.Destroy();
        }
        room.instantiatedRoom = null;
    }

    void LayCamp(List<RoomType> rooms)
    {
        GameManager.Instance.Jumps.Run.Forget();
        _campStageData = new StageData(0, rooms, 0);
        EnsureWorldGridReady();
        EnsureSideSandboxGridReady();
        Lay(_campRooms, _campStageData);
    }

    void Lay(List<Room> rooms, StageData stage)
    {
        rooms.Clear();
        for (int floor = 0; floor < stage.roomSequence.Count; floor++)
            rooms.Add(new Room(GetFloorQuadrant(floor), stage.roomSequence[floor], ROOM_SIZE, floor, floor));
    }

    void BuildRun(ProgressSave progress, StageData stage)
    {
        Clear();
        int floor = CurrentFloorIndex;
        LayRun(stage);
        SetCurrentFloor(floor);
        Choices.Merge(progress, stage);
        // A run without a name is known by where its hero stands, and these rooms were drawn when he stood at the
        // beginning.
        var place = (progress.currentFloorInStage, progress.secretRoomVisitId);
        (progress.currentFloorInStage, progress.secretRoomVisitId) = (0, 0);
        foreach (Room room in _runRooms)
            InstantiateFromSaveOrRandom(room);
        (progress.currentFloorInStage, progress.secretRoomVisitId) = place;
        SideRooms.Restore();
        FlushProgressRoomLayoutIfDirty();
    }

    void InstantiateEphemeral(Room room, StageType look, int variant)
    {
        if (RoomChoices.ChooseFreely(room.roomType, look, variant) is { } entry)
            Build(room, entry, look);
    }

    static void Build(Room room, RoomPrefabEntry entry, StageType look) =>
        RoomController.Build(room, entry, look).Object.IsOn = false;

    StageData DrawStage(ProgressSave progress, LinearStageDefinition definition, int seed)
    {
        if (!TryGetSpecialMap(definition.stageType, out SpecialMapRegistry.Entry? map))
            return StagePlan.Draw(
                definition,
                seed,
                Math.Clamp(
                    IsClassicModeActive ? challengeSecretCombatChance : definition.roomRules?.secretCombatChance ?? 0,
                    0,
                    1
                )
            );
        List<RoomPrefabEntry> chosen = SpecialMapRooms.Choose(map, MainRoomSlots);
        var stage = new StageData(1, chosen.ConvertAll(room => room.roomType), StagePlan.DrawSeed(seed));
        Choices.Keep(progress, stage, chosen);
        return stage;
    }

    /// <summary>What the save says of the stage as a whole.</summary>
    LinearStageState RowOf(ProgressSave progress, LinearStageDefinition definition)
    {
        LinearStageState row = progress.linearStageState ??= new();
        (row.stageType, row.stageOrderIndex) = (definition.stageType, 0);
        row.nodesPerStage = row.defaultFloorsPerNode = Math.Max(
            definition.defaultFloorCount,
            TryGetSpecialMap(definition.stageType, out _) ? 1 : 2
        );
        if (row.stageSeed == 0)
            row.stageSeed = StageSeeds.Create();
        return row;
    }

    void Persist(ProgressSave progress, LinearStageDefinition definition)
    {
        if (TryGetSpecialMap(definition.stageType, out _))
            RowOf(progress, definition).nodesPerStage = RowOf(progress, definition).defaultFloorsPerNode =
                GetStageRoomCount(_runStageData, definition);
        if (definition.stageType != StageType.Camp)
            (progress.currentStage, progress.currentStageIndex) = (
                definition.stageType,
                GetNormalIndexOf(definition.stageType)
            );
        progress.currentFloorInStage = CurrentFloorIndex;
        progress.currentStageData = _runStageData is { } stage ? Copy(stage) : null;
        if (IsClassicModeActive)
            Segments.Follow(definition.stageType, CurrentFloorIndex);
    }

    static StageData Copy(StageData stage) => new(stage.stageNumber, [.. stage.roomSequence], stage.stageSeed);
}
