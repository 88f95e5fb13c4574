/*
 * Tests what the provider tells the entry screen about open stages, multipliers, costs and names.
 * Each test starts a game of its own and sets the highest cleared normal stage, from which the
 * provider works out the next stage and the rest.
 */
using Xunit;
using Entry = DungeonEntryUiDataProvider;

/// <summary>The game itself doesn't call these names, so nothing else would notice a wrong answer.</summary>
public sealed class DungeonEntryUiDataProviderTests
{
    /// <summary>
    /// Once going back is open, stages more than five before the next one pay half. With 20 cleared
    /// the next is 21, so stages 0 to 15 pay half, which makes 16. Before the tenth stage is
    /// cleared nothing is cut.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, false, false, 0)]
    [InlineData(2, 3, false, true, 0)]
    [InlineData(8, 9, false, true, 0)]
    [InlineData(9, 10, true, true, 5)]
    [InlineData(20, 21, true, true, 16)]
    // On this screen the last stage counts as the next one, so one more pays in full.
    [InlineData(49, 49, true, true, 44)]
    public void What_is_cleared_opens_stages_and_multipliers(
        int cleared,
        int next,
        bool mayGoBack,
        bool mayDouble,
        int paysHalfBelow
    )
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = cleared;
        Assert.Equal((next, mayGoBack), (Entry.GetFrontierNormalStageIndex(), Entry.IsLegacyStageNavigationUnlocked()));
        Assert.Equal((mayDouble, false), (Entry.IsX2Unlocked(), Entry.IsX4Unlocked()));
        Assert.Equal(
            paysHalfBelow,
            Enumerable.Range(0, 50).Count(static stage => Entry.GetRewardScaleForStageIndex(stage) == 0.5f)
        );
        // Each step of the multiplier costs 10. A multiplier of 0 is charged as 1, and 7 isn't cut
        // to the highest stake.
        Assert.Equal([10, 10, 20, 40, 70], new[] { 0, 1, 2, 4, 7 }.Select(Entry.GetSatietyCost));
    }

    [Fact]
    public void Others_learn_of_a_stage_by_its_number()
    {
        using GameDriver driver = GameDriver.Start("1.Game", language: "en");
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 11;
        Assert.True(Entry.TryGetStagePreviewDisplay(11, out StageType stage, out int order, out string roman));
        Assert.Equal((StageType.Prison, 12, "II"), (stage, order, roman));
        Assert.Equal("12. Dungeon II", Entry.GetLocalizedChapterTitleLine(stage, order, roman));
        // No floor was recorded in this save. The best of 10 comes from the stage being cleared.
        Assert.Equal((0, 12, 10), (Entry.GetMinPreviewNormalStageIndex(), Entry.GetFrontierNormalStageIndex(), Best()));
        // The library comes next at index 12, so its number is 13.
        Assert.Equal(
            (13, 2, "II"),
            (Order(), Entry.GetDisplayRepeatCycleOneBased(stage), Entry.GetDisplayRepeatCycleRoman(stage))
        );
        // The campaign ends at index 49. For 50 the method returns false and fills in the first
        // stage, so the values can still be shown.
        Assert.False(Entry.TryGetStagePreviewDisplay(50, out stage, out order, out roman));
        Assert.Equal((StageType.Prison, 1, "I"), (stage, order, roman));
        // The tutorial has a fixed title, and the order and numeral passed with it are ignored.
        Assert.Equal("0. Tutorial", Entry.GetLocalizedChapterTitleLine(StageType.Tutorial, 3, "I"));

        static int Best() => Entry.GetHighestSurviveFloorForStageAtIndex(StageType.Prison, 11);
        static int Order() => Entry.GetDisplayStageOrder(StageType.Library);
    }
}
