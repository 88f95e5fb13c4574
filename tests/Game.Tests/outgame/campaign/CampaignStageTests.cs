/*
 * Tests what CampaignStage tells of a stage: its title, the theme of its round and the best floor
 * reached there. Find looks a stage up by its whole route, while AtGate needs only a stage number.
 * The game is started in English because titles and themes are compared as text.
 */
using Xunit;

public sealed class CampaignStageTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game", language: "en");
    readonly SaveLoadDataManager _save;

    public CampaignStageTests() => _save = _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The number is the index plus 1, and the numeral is the round. A round has ten stages in the
    /// first chapter, so index 11 is in round II, and five in the second, so index 15 is in round
    /// IV.
    /// </summary>
    [Theory]
    [InlineData("main_001", CampaignDifficulty.Normal, 0, "1. Dungeon I")]
    [InlineData("main_001", CampaignDifficulty.Normal, 11, "12. Dungeon II")]
    [InlineData("main_001", CampaignDifficulty.Hard, 2, "Hard 3. Library I")]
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

    [Fact]
    public void Each_return_to_the_first_places_has_a_theme_of_its_own()
    {
        string?[] themes = [.. Enumerable.Range(0, 5).Select(static round => CampaignStage.AtGate(10 * round).Theme)];
        Assert.Null(themes[0]);
        Assert.Equal("Winter: everything freezes", themes[2]);
        // The missing theme of the first round counts as one of the five different values.
        Assert.Equal(5, themes.Distinct().Count());
        // Stage 29 is the last of the round that began at 20, so it shares that theme.
        Assert.Equal(themes[2], CampaignStage.AtGate(29).Theme);
    }

    /// <summary>Runs from the gate are kept by another number than those from the map.</summary>
    [Fact]
    public void A_cleared_stage_was_seen_to_its_end()
    {
        _save.BestFloors.Record(StageType.Prison, 4, 0);
        _save.BestFloors.Record(StageType.Prison, 7, 1_010_011);
        // Stage 0 finds the record under 0 and stage 11 the one under 1,010,011, its key on the
        // map. Stage 28 has no record and gives 0.
        Assert.Equal((4, 7, 0), (Best(0), Best(11), Best(28)));
        _save.Server.highestNormalStageCleared = 0;
        // Clearing stage 0 counts as all ten floors, whatever its record of 4 says. Stage 11 isn't
        // cleared and keeps its 7.
        Assert.Equal((10, 7), (Best(0), Best(11)));

        static int Best(int stage) => CampaignStage.AtGate(stage).BestFloor;
    }
}
