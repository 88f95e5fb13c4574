/// <summary>The numbers under which saves keep rooms.</summary>
public partial class StageManager
{
    /// <summary>Rooms beside the floors have negative ones.</summary>
    public static int GetStableRoomSaveKey(Room? room) => room?.floor ?? -1;

    /// <summary>In a classic run each segment begins at its first floor again.</summary>
    public static int GetStableRoomSaveKeyForLinearFloor(int floor, ProgressSave? progress)
    {
        progress ??= SaveLoadDataManager.Instance?.Progress;
        if (floor < 0 || progress is not { gameMode: GameModeType.Classic }) return floor;
        int segments = ChallengeChapterRuntime.GetSegmentCount(progress.classicRun);
        if (floor >= ClassicSegmentFloorCount && floor < segments * ClassicSegmentFloorCount) return floor;
        return Math.Min(floor, ClassicSegmentFloorCount - 1) + ClassicSegmentFloorCount * Math.Clamp(progress.classicRun?.currentSegmentIndex ?? 0, 0, segments - 1);
    }
}
