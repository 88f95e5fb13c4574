/// <summary>The numbers under which saves keep rooms.</summary>
public static class RoomSaveKeys
{
    /// <summary>Rooms beside the floors count down from here, one for each visit.</summary>
    const int FirstBesideFloors = -100000;

    public static bool IsBesideFloors(int key) => key <= FirstBesideFloors;

    public static int Of(Room room, ProgressSave progress)
    {
        if (room.floor >= 0)
            return OfFloor(room.floor, progress);
        int visit =
            room.SecretVisitId >= 1 ? room.SecretVisitId
            : progress.inSecretRoom ? progress.secretRoomVisitId
            : progress.preparedSecretRoomEncounterId;
        return FirstBesideFloors - Math.Max(visit - 1, 0);
    }

    /// <summary>In a classic run each segment begins at its first floor again.</summary>
    public static int OfFloor(int floor, ProgressSave progress)
    {
        const int FloorsOfSegment = StageManager.ClassicSegmentFloorCount;
        if (floor < 0 || progress.gameMode != GameModeType.Classic)
            return floor;
        int segments = ChallengeChapterRuntime.GetSegmentCount(progress.classicRun);
        if (floor >= FloorsOfSegment && floor < segments * FloorsOfSegment)
            return floor;
        return Math.Min(floor, FloorsOfSegment - 1)
            + FloorsOfSegment * Math.Clamp(progress.classicRun?.currentSegmentIndex ?? 0, 0, segments - 1);
    }
}
