namespace Server;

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
