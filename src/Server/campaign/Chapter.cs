namespace Server;

/// <summary>The part of a chapter that the server needs. The game reads more from the same file.</summary>
[Folder("campaign/chapters")]
public sealed class Chapter : ContentRecord
{
    public required string chapterId;
    public List<StageBlock> normalStageBlocks = [],
        hardStageBlocks = [];
    public int normalStarSeedRewardStartOrderOverride;
    public int hardStarSeedRewardStartOrderOverride;
    public int starSeedRewardOrderStepOverride;
    public float defaultSweepCombatPowerRatio = 4;
    public List<StageObjective> defaultObjectives = [];
    public List<StageNode> normalStageNodes = [];

    public List<StageBlock> BlocksOf(CampaignDifficulty difficulty) =>
        difficulty == CampaignDifficulty.Hard ? hardStageBlocks : normalStageBlocks;
}

/// <summary>A group of stages that follow each other.</summary>
[Folder("campaign/stages")]
public sealed class StageBlock : ContentRecord, IChecked
{
    public List<Stage> stages = [];

    /// <summary>
    /// Only currencies can be given for a first clear. Anything else would be shown to the player but never arrive.
    /// </summary>
    public void Check(ContentCheck check)
    {
        foreach (StageReward reward in stages.SelectMany(stage => stage.firstClearRewards))
            check.That(Purse.Currencies.Contains($"{reward.itemType}"), reward.itemType);
    }
}

public sealed class Stage
{
    public int totalFloors = 10;
    public float enemyHpMultiplier = 1,
        enemyAtkMultiplier = 1;
    public List<StageReward> firstClearRewards = [];
}

public sealed class StageReward
{
    public ItemIDType itemType;
    public int amount = 1;
}

/// <summary>Settings of a single stage that replace those of its chapter.</summary>
public sealed class StageNode
{
    public int stageIndex;

    /// <summary>Replaces the chapter's value if it is above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<StageObjective> objectives = [];
}

public sealed class StageObjective
{
    public CampaignStageObjectiveType type;

    /// <summary>The limit, in seconds or hits depending on the type.</summary>
    public int intValue;
}
