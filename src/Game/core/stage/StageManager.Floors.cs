/// <summary>How many floors the stage has, and which one the player reads.</summary>
public partial class StageManager
{
    public const int ClassicSegmentCount = 4;
    public const int ClassicSegmentFloorCount = 10;
    public const int ClassicTotalFloorCount = ClassicSegmentCount * ClassicSegmentFloorCount;

    /// <summary>Of stages that nothing else is said about.</summary>
    public int fallbackFloorCount = 30;
    public LinearStageRoomRules fallbackRoomRules = LinearStageRoomRules.CreateDefault();

    /// <summary>How often a combat room of the classic challenge hides a secret room.</summary>
    public float challengeSecretCombatChance = 0.3f;

    /// <summary>The stages of a classic run.</summary>
    public ClassicSegments Segments => field ??= new(this);

    public int FloorsPerStage => GetActiveFloorCount();

    /// <summary>Of the layout; before there is one, of the definition.</summary>
    public int GetStageRoomCount(StageData? stage, LinearStageDefinition? definition = null) =>
        stage is { roomSequence.Count: > 0 }
            ? stage.roomSequence.Count
            : Math.Max(
                definition?.defaultFloorCount ?? fallbackFloorCount,
                TryGetSpecialMap(definition?.stageType ?? GetActiveStageType(), out _) ? 1 : 2
            );

    public int GetActiveFloorCount(LinearStageDefinition? definition = null) =>
        GetStageRoomCount(ActiveStageData, definition);

    public bool IsLastFloor(int floorIndex)
    {
        if (GetActiveStageType() == StageType.Camp)
        {
            if (IsInCampMode)
                return floorIndex > 0;
            if (_runStageData is { roomSequence.Count: > 0 and int floors })
                return floorIndex >= floors - 1;
        }
        return floorIndex >= GetActiveFloorCount() - 1;
    }

    /// <summary>From 1 on. The classic challenge counts through all of its stages.</summary>
    public int GetDisplayedCurrentFloor() =>
        ClassicRun is { } run
            ? Math.Clamp(run.currentSegmentIndex * ClassicSegmentFloorCount + CurrentFloorIndex + 1, 1, FloorsOf(run))
            : CurrentFloorIndex + 1;

    public int GetDisplayedTotalFloors() => ClassicRun is { } run ? FloorsOf(run) : GetActiveFloorCount();

    /// <summary>No other stage follows in this run.</summary>
    public bool IsLastSegment =>
        ClassicRun is not { } run || run.currentSegmentIndex >= ChallengeChapterRuntime.GetSegmentCount(run) - 1;

    ClassicRunState? ClassicRun =>
        IsClassicModeActive ? SaveLoadDataManager.Instance.ActiveRun.progress.classicRun : null;

    static int FloorsOf(ClassicRunState run) => ChallengeChapterRuntime.GetSegmentCount(run) * ClassicSegmentFloorCount;
}
