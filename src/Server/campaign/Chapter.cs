namespace Server;

/// <summary>
/// A chapter of the campaign, as far as the server counts with it. The game reads more from the same file.
/// </summary>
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

/// <summary>Stages that are played one after another.</summary>
[Folder("campaign/stages")]
public sealed class StageBlock : ContentRecord, IChecked
{
    public List<Stage> stages = [];

    /// <summary>A reward that is no currency would be told to the player, and lost.</summary>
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

/// <summary>What a stage has of its own.</summary>
public sealed class StageNode
{
    public int stageIndex;

    /// <summary>Counts when above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<StageObjective> objectives = [];
}

public sealed class StageObjective
{
    public CampaignStageObjectiveType type;

    /// <summary>Seconds or hits, as the type says.</summary>
    public int intValue;
}
