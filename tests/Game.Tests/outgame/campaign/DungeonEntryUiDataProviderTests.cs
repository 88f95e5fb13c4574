using Xunit;
using Entry = DungeonEntryUiDataProvider;

public sealed class DungeonEntryUiDataProviderTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game", language: "en");
    readonly SaveLoadDataManager _save;

    public DungeonEntryUiDataProviderTests() => _save = _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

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
        _save.Server.highestNormalStageCleared = cleared;
        Assert.Equal(next, Entry.GetFrontierNormalStageIndex());
        Assert.Equal(mayGoBack, Entry.IsLegacyStageNavigationUnlocked());
        Assert.Equal(mayDouble, Entry.IsX2Unlocked());
        Assert.False(Entry.IsX4Unlocked());
        Assert.Equal(
            paysHalfBelow,
            Enumerable.Range(0, 50).Count(stage => Entry.GetRewardScaleForStageIndex(stage) == 0.5f)
        );
        Assert.Equal([10, 10, 20, 40, 70], new[] { 0, 1, 2, 4, 7 }.Select(Entry.GetSatietyCost));
    }

    [Fact]
    public void A_stage_has_its_number_its_name_and_how_often_it_has_come()
    {
        Assert.Equal("1. Dungeon I", TitleOf(0));
        Assert.Equal("11. Dungeon II", TitleOf(10));
        Assert.Equal("2. Forbidden Forest IV", Entry.GetLocalizedChapterTitleLine(StageType.ForbiddenForest, 2, "IV"));
        Assert.Equal("0. Tutorial", Entry.GetLocalizedChapterTitleLine(StageType.Tutorial, 3, "I"));
        CampaignCatalogData catalog = CampaignCatalogData.LoadDefault();
        var route = new CampaignStageRoute
        {
            chapterId = "main_001",
            difficulty = CampaignDifficulty.Hard,
            stageIndex = 2,
        };
        Assert.True(catalog.TryResolve(route, out CampaignChapterDefinition? chapter, out StageSetting? setting));
        Assert.Equal(
            $"H3. {Entry.GetStageDisplayName(setting.stageType)} I",
            Entry.GetLocalizedCampaignStageTitleLine(chapter, route, setting)
        );

        static string TitleOf(int index)
        {
            Assert.True(Entry.TryGetStagePreviewDisplay(index, out StageType stage, out int order, out string roman));
            return Entry.GetLocalizedChapterTitleLine(stage, order, roman);
        }
    }

    [Fact]
    public void A_cleared_stage_was_seen_to_its_end()
    {
        _save.BestFloors.Record(StageType.Prison, 4, 0);
        _save.BestFloors.Record(StageType.Prison, 7, 1_010_010);
        Assert.Equal((4, 7, 0), (Best(0), Best(10), Best(20)));
        _save.Server.highestNormalStageCleared = 0;
        Assert.Equal((10, 7), (Best(0), Best(10)));

        static int Best(int index) => Entry.GetHighestSurviveFloorForStageAtIndex(StageType.Prison, index);
    }
}
