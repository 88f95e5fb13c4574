using Engine;

/// <summary>
/// The rooms that stages are built from. Rooms that fit any stage come only where a stage has none of its own.
/// </summary>
[Folder("stages/rooms")]
public sealed class RoomDatabase : ContentRecord, IChecked
{
    const int AnyStage = 0,
        TutorialCode = 99;

    public RoomPrefabEntry[] allRooms = [];

    /// <param name="specificNumber">-1 for any.</param>
    /// <param name="known">The names of rooms that come again only when no other is left.</param>
    /// <param name="seen">
    /// The names of those that come only when all that are left are among them. Even then the last one comes only if
    /// there is no other.
    /// </param>
    /// <param name="isWanted">All others come only where there is none of these.</param>
    public RoomPrefabEntry? GetRandomRoomEntry(
        StageType stage,
        RoomType roomType,
        int specificNumber = -1,
        IChance? generator = null,
        IReadOnlyCollection<string?>? known = null,
        IReadOnlyCollection<string?>? seen = null,
        Predicate<RoomPrefabEntry>? isWanted = null
    )
    {
        List<RoomPrefabEntry> fitting =
        [
            .. allRooms.Where(room => IsOf(room, roomType, specificNumber) && IsIn(room, stage)),
        ];
        if (fitting.Count == 0)
            fitting.AddRange(
                allRooms.Where(room => IsOf(room, roomType, specificNumber) && room.stageCode == AnyStage)
            );
        if (isWanted is not null && fitting.Exists(isWanted))
            fitting.RemoveAll(room => !isWanted(room));
        LeaveOut(known ?? [], fitting);
        LeaveOutSeen(seen ?? [], fitting);
        return fitting.Count == 0 ? null : (generator ?? Game.Of<IChance>()).Pick(fitting);
    }

    /// <summary>
    /// Leaves the rooms that the player hasn't seen. When he has seen them all, only the last one goes, unless there is
    /// no other.
    /// </summary>
    public void LeaveOutSeen(IReadOnlyCollection<string?> seen, List<RoomPrefabEntry> rooms)
    {
        LeaveOut(seen, rooms);
        LeaveOut([.. seen.TakeLast(1)], rooms);
    }

    /// <summary>Whether the room or its mirror image is among those names. To players both are the same room.</summary>
    public bool IsAmong(IReadOnlyCollection<string?> names, RoomPrefabEntry room) =>
        names.Contains(room.PrefabNameForSave)
        || Array.Exists(allRooms, other =>
            other.isMirrored != room.isMirrored
            && other.prefab == room.prefab
            && names.Contains(other.PrefabNameForSave)
        );

    public bool HasExactStageEntry(StageType stage, RoomType roomType, int specificNumber = -1) =>
        Array.Exists(allRooms, room => IsOf(room, roomType, specificNumber) && IsIn(room, stage));

    public RoomPrefabEntry? GetEntryByPrefabName(string? prefabName) =>
        Array.Find(allRooms, room => room.PrefabNameForSave == prefabName);

    /// <summary>Finds the room of an old save, from the time before rooms had names.</summary>
    public RoomPrefabEntry? GetEntryBySignature(RoomType roomType, int roomNumber, int stageCode) =>
        roomNumber < 1
            ? null
            : Array.Find(allRooms, room => IsOf(room, roomType, roomNumber) && room.stageCode == stageCode)
                ?? Array.Find(allRooms, room => IsOf(room, roomType, roomNumber) && room.stageCode == AnyStage);

    /// <summary>Whether the plan of such a room has that on a cell.</summary>
    public bool Plans<T>(RoomType roomType)
        where T : class =>
        Array.Exists(allRooms, room => room.roomType == roomType && room.prefab.Get<RoomPlan>()?.Has<T>() == true);

    /// <summary>Saves find a room by its name, so no two rooms may share one.</summary>
    public void Check(ContentCheck check)
    {
        Dictionary<string, (Template, bool)> known = [];
        for (int i = 0; i < allRooms.Length; i++)
        {
            RoomPrefabEntry room = allRooms[i];
            (Template, bool) layout = (room.prefab, room.isMirrored);
            if (!known.TryAdd(room.PrefabNameForSave, layout) && known[room.PrefabNameForSave] != layout)
                check.Mistake($"two rooms are called \"{room.PrefabNameForSave}\"", nameof(allRooms), i);
            if (room.prefab.Get<RoomPlan>() is { } plan && RoomPlanCheck.MistakeOf(plan, room.roomType) is { } mistake)
                check.Mistake($"the room {room.PrefabNameForSave} {mistake}", nameof(allRooms), i);
        }
    }

    void LeaveOut(IReadOnlyCollection<string?> names, List<RoomPrefabEntry> rooms)
    {
        if (rooms.Exists(room => !IsAmong(names, room)))
            rooms.RemoveAll(room => IsAmong(names, room));
    }

    static bool IsIn(RoomPrefabEntry room, StageType stage) =>
        room.stageCode == (int)stage || stage == StageType.Tutorial && room.stageCode == TutorialCode;

    static bool IsOf(RoomPrefabEntry room, RoomType roomType, int number) =>
        room.roomType == roomType && (number == -1 || room.roomNumber == number);
}
