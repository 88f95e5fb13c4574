/// <summary>Lays the rooms of a stage out. What stands in them comes later.</summary>
public partial class StageManager
{
    /// <summary>The karma shop, and the lobby beside it.</summary>
    public void LayCamp()
    {
        _campStageData = new StageData(0, [RoomType.KarmaShop, RoomType.Lobby], 0);
        EnsureWorldGridReady();
        EnsureSideSandboxGridReady();
        Lay(_campRooms, _campStageData);
    }

    /// <summary>One room for each floor. The run begins on the first.</summary>
    public void LayRun(StageData stage)
    {
        _runStageData = stage;
        CurrentFloorIndex = 0;
        EnsureWorldGridReady();
        Lay(_runRooms, stage);
    }

    /// <summary>A secret or special room beside the floors. It takes the place of an older one of its kind.</summary>
    public Room AddExtraRoom(RoomType type, int encounterId)
    {
        var room = new Room(GetReservedQuadrant(encounterId), type, ROOM_SIZE, _runRooms.Count + _extraRooms.Count, -1);
        room.SetSecretVisitId(encounterId);
        room.SetGridContext(GridContextType.MainWorld);
        _extraRooms.Add(room);
        return _currentSecretRooms[type] = room;
    }

    /// <summary>Moves to a floor of the run; beyond its ends the nearest one.</summary>
    public void SetCurrentFloor(int floorIndex) => CurrentFloorIndex = Math.Clamp(floorIndex, 0, Math.Max(0, (_runStageData?.roomSequence.Count ?? 0) - 1));

    /// <summary>Takes down all that was built. The layouts stay: they say what to build again.</summary>
    public void Clear()
    {
        foreach (Room room in _campRooms) TakeDownSideRoom(room);
        foreach (Room room in _runRooms) TakeDown(room);
        foreach (Room room in _extraRooms) TakeDownSideRoom(room);
        _campRooms.Clear();
        _runRooms.Clear();
        _extraRooms.Clear();
        _currentSecretRooms.Clear();
        GridRepository.Instance?.ClearSideSandbox();
    }

    void TakeDownSideRoom(Room room)
    {
        using (SideRoomTeardownScope(room.roomType)) TakeDown(room);
    }

    static void TakeDown(Room room)
    {
        room.instantiatedRoom?.Destroy();
        room.instantiatedRoom = null;
    }

    void Lay(List<Room> rooms, StageData stage)
    {
        rooms.Clear();
        for (int floor = 0; floor < stage.roomSequence.Count; floor++) rooms.Add(new Room(GetFloorQuadrant(floor), stage.roomSequence[floor], ROOM_SIZE, floor, floor));
    }
}
