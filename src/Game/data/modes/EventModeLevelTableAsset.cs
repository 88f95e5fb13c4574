/// <summary>How a special mode grows with its level.</summary>
[Folder("modes/levels")]
public sealed class EventModeLevelTableAsset : ContentRecord, IChecked
{
    public GameModeType mode = GameModeType.Classic;

    /// <summary>
    /// The mode opens when the player has cleared that stage of the first campaign chapter, counted from 1. With 0 it
    /// is open from the beginning.
    /// </summary>
    public int fromStage;

    /// <summary>
    /// How likely an altar is at each place for one, from 0 to 1. Left out, each place has its own chance.
    /// </summary>
    public float? altarChance;

    public List<EventModeLevelRow> rows = [];

    /// <summary>For a level that is missing, the row of the lowest level.</summary>
    public EventModeLevelRow? GetRow(int level) => rows.Find(row => row.level == level) ?? rows.MinBy(row => row.level);

    public void Check(ContentCheck check)
    {
        if (rows.Count == 0)
            check.Mistake($"{Name} has no levels", nameof(rows));
        HashSet<int> levels = [];
        for (int i = 0; i < rows.Count; i++)
            if (rows[i].level < 1 || !levels.Add(rows[i].level))
                check.Mistake($"level {rows[i].level} must be 1 or more and stand here once", nameof(rows), i);
    }
}

/// <summary>A level of a special mode. The fields mean what they mean in a <see cref="StageSetting"/>.</summary>
public sealed class EventModeLevelRow
{
    public int level = 1;
    public int totalFloors = 10;
    public float enemyHpMultiplier = 1;
    public float enemyAtkMultiplier = 1;
    public float enemySpeedMultiplier = 1;
    public List<StageClearRewardEntry> clearRewards = [];
    public List<StageClearRewardEntry> firstClearRewards = [];
    public List<StageClearRewardEntry> repeatClearRewards = [];
    public float karmaGainBonusFraction;
    public int extraEnemySpawnCount;
}
