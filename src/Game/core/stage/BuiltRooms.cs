/// <summary>
/// The rooms of the camp and those of a run, one for each floor. All floors are built together, so that going down is
/// no wait; rooms that nobody is in are switched off and cost nothing.
/// </summary>
public sealed class BuiltRooms(StageManager stages)
{
    readonly List<Room> _camp = [],
        _run = [];

    /// <summary>First the karma shop, then the lobby.</summary>
    public IReadOnlyList<Room> Camp => _camp;

    /// <summary>By floor.</summary>
    public IReadOnlyList<Room> Run => _run;

    /// <summary>Null until the camp is first built.</summary>
    public StageData? CampLayout { get; private set; }

    public void BuildCamp()
    {
        const int UsualLobby = 0,
            LobbyOfNewcomers = 1,
            LobbyOfTheStage = 2;
        Clear();
        LayCamp([RoomType.KarmaShop, RoomType.Lobby]);
        SaveLoadDataManager.Instance.Progress.currentStage = StageType.Camp;
        bool knowsFire = SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted;
        StageType next = stages.GetUpcomingRunStartStage();
        // The lobby looks like the next stage only for the first two.
        bool isNear = next is StageType.Prison or StageType.Sewer;
        BuildFreely(_camp[CampHub.KarmaShop], StageType.Camp);
        Room lobby = _camp[CampHub.Lobby];
        if (!knowsFire)
            BuildFreely(lobby, isNear ? next : StageType.Camp, LobbyOfNewcomers);
        else if (isNear)
            BuildFreely(lobby, next, LobbyOfTheStage);
        else
            BuildFreely(lobby, StageType.None, UsualLobby);
        EventManager.Instance.OnMapGenerated?.Invoke();
    }

    public void BuildKarmaShop()
    {
        Clear();
        LayCamp([RoomType.KarmaShop]);
        BuildFreely(_camp[CampHub.KarmaShop], StageType.Camp);
    }

    public void BuildRun(StageData stage)
    {
        Clear();
        LayRun(stage);
        stages.Choices.Merge(SaveLoadDataManager.Instance.Progress, stage);
        foreach (Room room in _run)
            TryBuild(room); // FloorChange tries again where this fails.
        stages.SideRooms.Restore();
        stages.FlushProgressRoomLayoutIfDirty();
    }

    /// <summary>Gives each floor its place, without building anything there.</summary>
    public void LayRun(StageData stage)
    {
        stages.Squares.MakeWorld();
        Lay(_run, stage);
    }

    /// <summary>False when no layout fits.</summary>
    public bool TryBuild(Room room)
    {
        TakeDown(room);
        if (stages.Choices.Choose(room) is not { } entry)
            return false;
        StageType look = StageType.None;
        if (room.roomType == RoomType.TrialOfBlasphemer && WaveModeManager.Instance.GetSelectedStage() is { } waves)
            look = waves.Theme;
        Build(room, entry, look);
        return true;
    }

    /// <summary>Takes down all that was built. The layouts stay: they say what to build again.</summary>
    public void Clear()
    {
        SlimeTrap.ReleaseAllActivePooledInstances();
        foreach (Room room in _camp)
            TakeDown(room);
        foreach (Room room in _run)
            TakeDown(room);
        stages.SideRooms.TearDown(clearProgress: false);
        _camp.Clear();
        _run.Clear();
        GridRepository.Instance.ClearSideSandbox();
    }

    public void TakeDown(Room room)
    {
        if (room.instantiatedRoom is not { IsAlive: true } built)
            return;
        using (stages.SideRoomTeardownScope(room.roomType))
        {
            RoomController controller = built.Need<RoomController>();
            controller.DeactivateRoom();
            controller.CleanupGridRefs();
            built.Destroy();
        }
        room.instantiatedRoom = null;
    }

    void LayCamp(List<RoomType> rooms)
    {
        // A run that a developer has jumped into is over once the hero is home.
        GameManager.Instance.Jumps.Run.Forget();
        CampLayout = new StageData(0, rooms, 0);
        stages.Squares.MakeWorld();
        stages.Squares.MakeSideSandbox();
        Lay(_camp, CampLayout);
    }

    void Lay(List<Room> rooms, StageData stage)
    {
        rooms.Clear();
        for (int floor = 0; floor < stage.roomSequence.Count; floor++)
            rooms.Add(
                new(stages.Squares.OfFloor(floor), stage.roomSequence[floor], StageManager.ROOM_SIZE, floor, floor)
            );
    }

    /// <summary>A room that no run remembers.</summary>
    /// <param name="number">Null for any.</param>
    static void BuildFreely(Room room, StageType look, int? number = null)
    {
        if (RoomChoices.ChooseFreely(room.roomType, look, number) is { } entry)
            Build(room, entry, look);
    }

    static void Build(Room room, RoomPrefabEntry entry, StageType look) =>
        RoomController.Build(room, entry, look).Object.IsOn = false;
}
