/// <summary>One stage of a challenge chapter, usually with a boss at its end.</summary>
public sealed class ChallengeChapterSegmentDefinition
{
    public string segmentId = "";
    public StageType stageType;

    /// <summary>The stage is drawn from these and <see cref="stageType"/>.</summary>
    public List<StageType> alternativeStageTypes = [];
    public int floorCount = 10;
    public bool bossOnLastFloor = true;

    public StageType StageType => stageType;
    public int FloorCount => Math.Max(1, floorCount);
}

/// <summary>Where a floor of a chapter lies. Segments count from 0, floors from 1.</summary>
public readonly record struct ChallengeChapterFloor(
    int GlobalFloor,
    int SegmentIndex,
    int FloorInSegment,
    StageType StageType,
    bool IsSegmentBossFloor
);
