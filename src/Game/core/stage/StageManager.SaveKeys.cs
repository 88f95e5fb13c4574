/// <summary>The numbers under which saves keep rooms.</summary>
public partial class StageManager
{
    const int SecretRoomSaveKeyBase = -100000;

    public static bool IsSecretRoomSaveKey(int key) => key <= SecretRoomSaveKeyBase;

    /// <summary>
    /// Rooms beside the floors count down from <see cref="SecretRoomSaveKeyBase"/>, one for each visit.
    /// </summary>
    public static int GetStableRoomSaveKey(Room? room, ProgressSave? progress = null)
    {
        if (room is null)
            return -1;
        if (room.floor >= 0)
            return GetStableRoomSaveKeyForLinearFloor(room.floor, progress);
        progress ??= SaveLoadDataManager.Instance.Progress;
        int visit =
            room.SecretVisitId >= 1 || progress is null ? room.SecretVisitId
            : progress.inSecretRoom ? progress.secretRoomVisitId
            : progress.preparedSecretRoomEncounterId;
        return SecretRoomSaveKeyBase - Math.Max(visit - 1, 0);
    }

    /// <summary>In a classic run each segment begins at its first floor again.</summary>
    public static int GetStableRoomSaveKeyForLinearFloor(int floor, ProgressSave? progress)
    {
        progress ??= SaveLoadDataManager.Instance.Progress;
        if (floor < 0 || progress is not { gameMode: GameModeType.Classic })
            return floor;
        int segments = ChallengeChapterRuntime.GetSegmentCount(progress.classicRun);
        if (floor >= ClassicSegmentFloorCount && floor < segments * ClassicSegmentFloorCount)
            return floor;
        return Math.Min(floor, ClassicSegmentFloorCount - 1)
            + ClassicSegmentFloorCount * Math.Clamp(progress.classicRun?.currentSegmentIndex ?? 0, 0, segments - 1);
    }

    /// <summary>What the save remembers of a room begins with its first visit. Null for the camp's.</summary>
    public RoomMinimalSave? FindOrCreateRoomSave(Room? room)
    {
        if (room is null || _campRooms.Contains(room))
            return null;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        int key = GetStableRoomSaveKey(room, progress);
        if (progress.rooms.Find(known => known.floorIndex == key) is { } record)
            return record;
        record = new()
        {
            floorIndex = key,
            type = room.roomType,
            stageNumber = _runStageData?.stageNumber ?? 0,
            stageSeed = _runStageData?.stageSeed ?? 0,
        };
        progress.rooms.Add(record);
        MarkProgressRoomLayoutDirty();
        return record;
    }
}
