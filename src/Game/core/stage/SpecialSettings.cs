using Engine;

/// <summary>The numbers of the special modes. They grow with the level that was chosen.</summary>
static class SpecialSettings
{
    const float LeastMultiplier = 0.01f;

    public static StageSetting? Of(StageManager stage, GameModeType mode, StageType stageType)
    {
        stage.TryGetSpecialMap(stageType, out SpecialMapRegistry.Entry? map);
        StageSetting setting;
        if (mode == GameModeType.BorderBlockade)
            setting = OfRaid(stageType);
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
        if (map is not null)
            setting.totalFloors = map.roomCount;
        if (mode == GameModeType.Classic)
            Deepen(setting);
        return setting;
    }

    /// <summary>What a clear of that level pays. Of the classic levels only the last one pays again.</summary>
    public static List<StageClearRewardEntry> RewardsOf(StageManager stage, GameModeType mode, int level)
    {
        if (RowOf(stage, mode, level) is not { } row)
            return [];
        if (mode != GameModeType.Classic)
            return row.clearRewards;
        if (SaveLoadDataManager.Instance.Server.highestClassicChallengeCleared < Math.Max(level, 1))
            return row.firstClearRewards;
        return level >= ChallengeRules.Levels ? row.repeatClearRewards : [];
    }

    static StageSetting OfRaid(StageType stageType)
    {
        BorderBlockadeService.PendingRunContext? raid = BorderBlockadeService.Instance.PendingRun;
        BorderBlockadeDifficultyConfig? difficulty = raid?.config?.GetDifficulty(raid.difficulty);
        return new()
        {
            stageType = stageType,
            totalFloors = 1,
            enemyHpMultiplier = Math.Max(difficulty?.bossHpMultiplier ?? 1, LeastMultiplier),
            enemyAtkMultiplier = Math.Max(difficulty?.bossAttackMultiplier ?? 1, LeastMultiplier),
        };
    }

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

    /// <summary>Each segment of a classic run is harder than the one before, as its theme says.</summary>
    static void Deepen(StageSetting setting)
    {
        setting.totalFloors = StageManager.ClassicSegmentFloorCount;
        ThemeGrowth[] themes = Game.Of<Content>().Get<FloorGrowth>("floors").classicThemes;
        int theme = ThemeOf(setting.stageType);
        if (theme >= themes.Length)
            return;
        setting.enemyHpMultiplier *= themes[theme].hp;
        setting.enemyAtkMultiplier *= themes[theme].attack;
    }

    /// <summary>Themes count from 0. For a stage without a theme, its place in the run counts.</summary>
    static int ThemeOf(StageType stageType)
    {
        ThemeGroup theme = StageTypeConverter.GetThemeGroup(stageType);
        if (theme != ThemeGroup.None)
            return theme - ThemeGroup.Theme1;
        int place = SaveLoadDataManager.Instance.Progress.classicRun?.selectedStages.IndexOf(stageType) ?? -1;
        return place >= 0 ? place : ClassicSegments.Current;
    }

    static EventModeLevelRow? RowOf(StageManager stage, GameModeType mode, int level)
    {
        if (!EventModeData.SupportsLevelData(mode))
            return null;
        if (mode == GameModeType.Classic && RowOfChapter(stage, level) is { } own)
            return own;
        foreach (EventModeLevelTableAsset table in stage.eventModeLevelTables)
            if (table.mode == mode && table.GetRow(level) is { } row)
                return row;
        return null;
    }

    /// <summary>
    /// The numbers that a challenge chapter has of its own. Null if it has none, and in runs without such a chapter.
    /// </summary>
    static EventModeLevelRow? RowOfChapter(StageManager stage, int level)
    {
        ClassicRunState? run = SaveLoadDataManager.Instance.Progress.classicRun;
        if (!ChallengeChapterRuntime.IsAdditionalChapter(run))
            return null;
        string id = ChallengeChapterRuntime.GetEffectiveChapterId(run);
        if (stage.challengeChapterDefinitions.Find(one => one.chapterId == id) is { } chapter)
            return chapter.levelTable?.GetRow(level);
        Log.Error($"[ChallengeChapter] the chapter {id} is unknown");
        return null;
    }
}
