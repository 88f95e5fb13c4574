/// <summary>The numbers of the special modes. They grow with the level that was chosen.</summary>
static class SpecialSettings
{
    /// <summary>
    /// Lower bound for the attack multiplier only: a row with 0 gives 0.01, while 0.5 stays 0.5.
    /// </summary>
    public const float LeastMultiplier = 0.01f;

    /// <summary>
    /// Takes the first source that answers: the mode's own setting, then the row for the mode's
    /// present level, then a bare setting with the fallback floor count. Null when the stage has no
    /// special map and the mode has no levels either.
    /// </summary>
    public static StageSetting? Of(StageManager stage, GameModeType mode, StageType stageType)
    {
        stage.TryGetSpecialMap(stageType, out SpecialMapRegistry.Entry? map);
        SpecialMode? special = SpecialMode.Of(mode);
        StageSetting setting;
        if (special?.OwnSetting(stageType) is { } own)
            setting = own;
        else if (RowOf(stage, mode, EventModeData.GetModeLevel(mode)) is { } row)
            setting = From(row, stageType);
        else if (map is not null || EventModeData.SupportsLevelData(mode))
            setting = new()
            {
                stageType = stageType,
                totalFloors = Math.Max(stage.fallbackFloorCount, StageManager.LinearStageDefinition.FewestFloors),
            };
        else
            return null;
        // The map's room count wins over each source, so a row of 30 floors on a map of 3 rooms
        // gives 3.
        if (map is not null)
            setting.totalFloors = map.roomCount;
        // Comes last, so that the mode sees the final floor count.
        special?.Adapt(setting);
        return setting;
    }

    /// <summary>What a clear of that level pays.</summary>
    public static List<StageClearRewardEntry> RewardsOf(StageManager stage, GameModeType mode, int level) =>
        RowOf(stage, mode, level) is { } row && SpecialMode.Of(mode) is { } special
            ? special.RewardsOf(row, level)
            : [];

    /// <summary>
    /// Raises numbers that are too low: health and speed never fall below 1, so 0.5 becomes 1.
    /// </summary>
    static StageSetting From(EventModeLevelRow row, StageType stageType) =>
        new()
        {
            stageType = stageType,
            totalFloors = Math.Max(row.totalFloors, 1),
            enemyHpMultiplier = Math.Max(row.enemyHpMultiplier, 1),
            enemyAtkMultiplier = Math.Max(row.enemyAtkMultiplier, LeastMultiplier),
            enemySpeedMultiplier = Math.Max(row.enemySpeedMultiplier, 1),
            clearRewards = row.clearRewards,
            firstClearRewards = row.firstClearRewards,
            extraEnemySpawnCount = Math.Max(row.extraEnemySpawnCount, 0),
            karmaGainBonusFraction = Math.Max(row.karmaGainBonusFraction, 0),
        };

    /// <summary>
    /// Serves both the setting and the rewards, so both read the same row for the same level.
    /// </summary>
    static EventModeLevelRow? RowOf(StageManager stage, GameModeType mode, int level)
    {
        if (!EventModeData.SupportsLevelData(mode))
            return null;
        if (SpecialMode.Of(mode)?.OwnRow(level) is { } own)
            return own;
        // A table of this mode that lacks the level doesn't end the search; the first one with a
        // row wins.
        foreach (EventModeLevelTableAsset table in stage.eventModeLevelTables)
            if (table.mode == mode && table.GetRow(level) is { } row)
                return row;
        return null;
    }
}
