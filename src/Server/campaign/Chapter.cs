namespace Server;

/// <summary>The part of a chapter that the server needs. The game reads more from the same file.</summary>
[Folder("campaign/chapters")]
public sealed class Chapter : ContentRecord
{
    public required string chapterId;
    public List<StageBlock> normalStageBlocks = [],
        hardStageBlocks = [];

    // The places of the stages in the scale of star seeds; 0 for the usual order, in which the hard stages follow the
    // normal ones.
    public int normalStarSeedRewardStartOrderOverride;
    public int hardStarSeedRewardStartOrderOverride;
    public int starSeedRewardOrderStepOverride;

    /// <summary>
    /// How many times the recommended combat power a hero needs to receive all stars of a stage without playing it.
    /// </summary>
    public float defaultSweepCombatPowerRatio = 4;
    public List<StageObjective> defaultObjectives = [];
    public List<StageNode> normalStageNodes = [];

    public List<StageBlock> BlocksOf(CampaignDifficulty difficulty) =>
        difficulty == CampaignDifficulty.Hard ? hardStageBlocks : normalStageBlocks;
}

/// <summary>Settings of a single stage that replace those of its chapter.</summary>
public sealed class StageNode
{
    public int stageIndex;

    /// <summary>Replaces the chapter's value if it is above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<StageObjective> objectives = [];
}

public sealed record StageObjective
{
    public CampaignStageObjectiveType type;

    /// <summary>The limit, in seconds or hits depending on the type.</summary>
    public int intValue;
}
