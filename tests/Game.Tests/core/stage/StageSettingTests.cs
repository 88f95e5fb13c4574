/*
 * Checks which stage a run starts with and which StageSetting supplies its numbers. The start
 * follows from the highest stage cleared on the server save unless the player has chosen an open
 * one, and is then pinned in the active run. During a run the setting is found through the
 * campaign route and the saved index, while special modes have settings and rewards of their own.
 * The tests write these saves directly and ask the StageManager for the outcome.
 */
using Xunit;

public sealed class StageSettingTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static StageManager Stages => StageManager.Instance;

    /// <summary>
    /// The next start is one past the last clear: 4 gives 5, and -1, with nothing cleared, gives 0.
    /// The list has 50 stages, so 49 and 200 both end at index 49.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(4, 5, 5)]
    [InlineData(49, 49, 49)]
    [InlineData(200, 49, 49)]
    public void The_next_run_begins_behind_the_last_clear(int cleared, int mostSelectable, int upcoming)
    {
        Assert.Equal(50, Stages.GetNormalStageCount());
        Save.Server.highestNormalStageCleared = cleared;
        Assert.Equal(
            (mostSelectable, upcoming),
            (Stages.GetMaxSelectableNormalStageIndex(), Stages.GetUpcomingRunStartGlobalIndex())
        );
        // The open stages run from 0 to the highest one, hence one more than its index. The index
        // just past them is refused.
        Assert.Equal(mostSelectable + 1, Stages.GetSelectableNormalStageIndices().Count);
        Assert.False(Stages.TrySetSelectedNormalRunStartStage(mostSelectable + 1, saveImmediately: false));

        // An earlier stage may be chosen again. Clearing the choice brings back the start that
        // follows from progress.
        Assert.True(Stages.TrySetSelectedNormalRunStartStage(0, saveImmediately: false));
        Assert.Equal(
            (0, StageType.Prison),
            (Stages.GetUpcomingRunStartGlobalIndex(), Stages.GetUpcomingRunStartStage())
        );
        Stages.ClearSelectedNormalRunStartStage(saveImmediately: false);
        Assert.Equal(upcoming, Stages.GetUpcomingRunStartGlobalIndex());
    }

    [Fact]
    public void A_choice_that_is_no_longer_open_is_ignored()
    {
        Save.Server.highestNormalStageCleared = 2;
        // Only stages 0 to 3 are open after clearing 2, so the stored 8 doesn't count and the
        // start is the usual one.
        Save.Progress.selectedNormalStageIndex = 8;
        Assert.Equal(3, Stages.GetUpcomingRunStartGlobalIndex());
    }

    [Fact]
    public void Stages_are_counted_through_their_chapters()
    {
        // Chapters hold ten stages each, so stage 49 is in chapter 49 / 10 = 4. Indices outside
        // the list belong to no chapter and give -1.
        foreach ((int stage, int chapter) in new[] { (0, 0), (9, 0), (10, 1), (49, 4), (50, -1), (-1, -1) })
            Assert.Equal((stage, chapter), (stage, Stages.GetChapterIndexForStage(stage)));
        // The range runs from -1 to 50 and so takes in one index beyond either end of the list.
        Assert.Equal([9, 19, 29, 39, 49], Enumerable.Range(-1, 52).Where(Stages.IsLastStageOfChapter));
    }

    /// <summary>A campaign stage has a number in its own chapter, which means another stage in the list.</summary>
    [Theory]
    [InlineData("main_001", CampaignDifficulty.Normal, 12, 12)]
    [InlineData("main_001", CampaignDifficulty.Hard, 12, null)]
    [InlineData("main_002", CampaignDifficulty.Normal, 9, null)]
    public void A_run_is_played_by_the_numbers_of_its_own_stage(
        string chapter,
        CampaignDifficulty difficulty,
        int index,
        int? listed
    )
    {
        var route = new CampaignStageRoute
        {
            chapterId = chapter,
            difficulty = difficulty,
            stageIndex = index,
        };
        Save.ActiveRun.campaignRoute = route;
        // The same number goes into the index of the list. Code that went by it alone would take
        // the listed stage even where the route leads to another.
        Save.ActiveRun.normalStageIndex = index;
        Assert.True(Stages.CampaignCatalog.TryResolve(route, out _, out StageSetting? own));
        Assert.Same(own, Stages.Settings.OfRun);
        // Asking by stage type must lead to the very same object, as the type alone could also fit
        // stages elsewhere.
        Assert.Same(own, Stages.GetStageSetting(own.stageType));
        Assert.Equal(own.karmaNegativePool.Count > 0, Stages.TryGetActiveKarmaNegativePool(out _));
        Assert.Equal(
            own.characterOfferPools.Exists(pool => pool.playerType == PlayerType.Warrior),
            Stages.TryGetActiveCharacterOfferPool(PlayerType.Warrior, out _)
        );
        Assert.Equal(own.use4x4Bingo, Stages.NormalUpcomingRunUses4x4Bingo());

        // Only a stage of the list is ticked off there, and has one behind it.
        Assert.Equal(listed, Stages.NormalStages.IndexOfRun);
        // Completion goes by the current stage, so it has to be the stage of the run.
        Save.Progress.currentStage = own.stageType;
        Stages.MarkCurrentStageAsComplete();
        // Index 12 is ticked off as [12]. A stage outside the list leaves the record empty and has
        // no next stage.
        Assert.Equal(listed is { } one ? [one] : [], Save.Progress.completedStageIndices);
        Assert.Equal(listed is not null, Stages.TryGetNextStage(out _));
    }

    /// <summary>An update may have given the stage another place since the run began.</summary>
    [Fact]
    public void A_run_in_a_place_that_its_stage_has_lost_goes_on_with_the_numbers_of_the_same_round()
    {
        // Chapter 3 holds stages 30 to 39, the round in which index 32 lies. Each stage type of
        // that round must give the setting from this round and not one from another chapter.
        List<StageSetting> round = Stages.gameChapters[3].stages;
        Save.ActiveRun.campaignRoute = new() { chapterId = "main_001", stageIndex = 32 };
        Assert.All(round, stage => Assert.Same(stage, Stages.GetStageSetting(stage.stageType)));
    }

    [Fact]
    public void What_was_cleared_meanwhile_changes_nothing_in_a_run()
    {
        // The first call fixes the start at index 0, as nothing is cleared yet.
        StageStart.Pin(StageType.Prison, "test");
        Assert.Equal(0, Save.ActiveRun.normalStageIndex);
        Save.Server.highestNormalStageCleared = 12;
        // By progress alone the start would now be 13. The index already pinned wins, so the run
        // keeps its stage and its numbers.
        StageStart.Pin(StageType.Prison, "test");
        Assert.Equal(0, Save.ActiveRun.normalStageIndex);
        Assert.Same(Stages.gameChapters[0].stages[0], Stages.Settings.OfRun);
    }

    /// <summary>
    /// The expected values differ from those in the table below: neither its speed of 0.8 nor its 4
    /// floors may show up in the setting.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Classic, StageType.Gate, 1.9f, 1.1f, 10)]
    [InlineData(GameModeType.Classic, StageType.Kitchen, 1.3f, 1, 10)]
    [InlineData(GameModeType.GoldenGhoul, StageType.GoldenGhoul, 1, 1, 1)]
    [InlineData(GameModeType.BorderBlockade, StageType.BorderBlockade, 1, 1, 1)]
    public void Special_modes_have_numbers_of_their_own(
        GameModeType mode,
        StageType stage,
        float hp,
        float attack,
        int floors
    )
    {
        Stages.eventModeLevelTables =
        [
            new()
            {
                mode = mode,
                rows =
                [
                    new()
                    {
                        enemyHpMultiplier = 0.5f,
                        enemySpeedMultiplier = 0.8f,
                        totalFloors = 4,
                    },
                ],
            },
        ];
        Stages.SetSelectedGameMode(mode, saveImmediately: false);
        StageSetting? setting = Stages.GetStageSetting(stage);
        Assert.Equal(
            (hp, attack, 1f, floors),
            (setting.enemyHpMultiplier, setting.enemyAtkMultiplier, setting.enemySpeedMultiplier, setting.totalFloors)
        );
    }

    /// <summary>
    /// The amounts 1, 2 and 3 tell which list was paid: first clear, repeat or plain clear. Classic
    /// level 3 pays 1 when it is new and nothing once cleared, while level 15 still pays the repeat
    /// reward of 2. GoldenGhoul pays 3 even with 9 as the classic record.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Classic, 3, 0, 1)]
    [InlineData(GameModeType.Classic, 3, 3, 0)]
    [InlineData(GameModeType.Classic, 15, 15, 2)]
    [InlineData(GameModeType.GoldenGhoul, 1, 9, 3)]
    public void A_special_mode_promises_what_its_level_still_pays(GameModeType mode, int level, int cleared, int amount)
    {
        Save.Server.highestClassicChallengeCleared = cleared;
        Stages.eventModeLevelTables =
        [
            new()
            {
                // A single row has to serve level 15 too, so a level past the end of the table
                // still finds its rewards.
                mode = mode,
                rows =
                [
                    new()
                    {
                        firstClearRewards = [Gems(1)],
                        repeatClearRewards = [Gems(2)],
                        clearRewards = [Gems(3)],
                    },
                ],
            },
        ];
        Assert.Equal(amount, Stages.GetEventModeClearRewards(mode, level).Sum(reward => reward.amount));
        // A mode without a table pays nothing.
        Assert.Empty(Stages.GetEventModeClearRewards(GameModeType.Sokoban, level));

        static StageClearRewardEntry Gems(int amount) => new() { itemType = ItemIDType.StarGem, amount = amount };
    }

    [Fact]
    public void Choosing_a_mode_drops_what_belongs_to_another()
    {
        // Both leftovers are planted first. Choosing Classic keeps its run but resets the stage
        // choice to -1, which means none. Moving on to Stardust then drops the run.
        Save.Progress.classicRun = new();
        Save.Progress.selectedNormalStageIndex = 0;
        Stages.SetSelectedGameMode(GameModeType.Classic, saveImmediately: false);
        Assert.Equal((true, -1), (Save.Progress.classicRun is not null, Save.Progress.selectedNormalStageIndex));
        Stages.SetSelectedGameMode(GameModeType.Stardust, saveImmediately: false);
        Assert.Null(Save.Progress.classicRun);
    }
}
