using Xunit;

public sealed class CampaignStageTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game", language: "en");
    readonly SaveLoadDataManager _save;

    public CampaignStageTests() => _save = _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("main_001", CampaignDifficulty.Normal, 0, "1. Dungeon I")]
    [InlineData("main_001", CampaignDifficulty.Normal, 10, "11. Dungeon II")]
    [InlineData("main_001", CampaignDifficulty.Hard, 2, "H3. Library I")]
    // The second chapter has only five places.
    [InlineData("main_002", CampaignDifficulty.Normal, 15, "16. Forbidden Forest IV")]
    public void Its_title_has_its_number_its_place_and_how_often_that_has_come(
        string chapter,
        CampaignDifficulty difficulty,
        int stage,
        string title
    ) =>
        Assert.Equal(
            title,
            CampaignStage
                .Find(
                    new()
                    {
                        chapterId = chapter,
                        difficulty = difficulty,
                        stageIndex = stage,
                    }
                )
                .Title
        );

    /// <summary>Runs from the gate are kept by another number than those from the map.</summary>
    [Fact]
    public void A_cleared_stage_was_seen_to_its_end()
    {
        _save.BestFloors.Record(StageType.Prison, 4, 0);
        _save.BestFloors.Record(StageType.Prison, 7, 1_010_010);
        Assert.Equal((4, 7, 0), (Best(0), Best(10), Best(20)));
        _save.Server.highestNormalStageCleared = 0;
        Assert.Equal((10, 7), (Best(0), Best(10)));

        static int Best(int stage) => CampaignStage.AtGate(stage).BestFloor;
    }
}
