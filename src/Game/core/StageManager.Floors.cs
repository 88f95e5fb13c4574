/// <summary>How floors are counted.</summary>
public partial class StageManager
{
    const int FloorsPerSegment = 10;

    /// <summary>As the player sees it, from 1.</summary>
    public int GetDisplayedCurrentFloor()
    {
        if (SaveLoadDataManager.Instance?.Progress is not { } progress) return 1;
        if (progress is not { gameMode: GameModeType.Classic, classicRun: { } classic }) return progress.currentFloorInStage + 1;
        long floor = classic.currentSegmentIndex * (long)FloorsPerSegment + progress.currentFloorInStage + 1;
        return (int)Math.Clamp(floor, 1, ChallengeChapterRuntime.GetSegmentCount(classic) * FloorsPerSegment);
    }

    /// <summary>Under which a save keeps the room of a floor. In a classic run each segment begins at its first floor again.</summary>
    public static int GetStableRoomSaveKeyForLinearFloor(int floor, ProgressSave? progress)
    {
        progress ??= SaveLoadDataManager.Instance?.Progress;
        if (floor < 0 || progress is not { gameMode: GameModeType.Classic }) return floor;
        int segments = ChallengeChapterRuntime.GetSegmentCount(progress.classicRun);
        if (floor >= FloorsPerSegment && floor < segments * FloorsPerSegment) return floor;
        return Math.Min(floor, FloorsPerSegment - 1) + FloorsPerSegment * Math.Clamp(progress.classicRun?.currentSegmentIndex ?? 0, 0, segments - 1);
    }
}
