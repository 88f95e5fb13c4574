/*
 * Checks which chapter, difficulty and stage a StageChoice stands on, without opening the map.
 * Begin writes the progress of up to three tracks into the save, makes a choice from the default
 * catalog and starts it; Told turns the result into one line that can be compared. The progress
 * must be in the save before the choice begins, because the starting place is derived from it.
 */
using Xunit;

public sealed class StageChoiceTests : IDisposable
{
    const CampaignDifficulty Normal = CampaignDifficulty.Normal,
        Hard = CampaignDifficulty.Hard;

    readonly GameDriver _driver = GameDriver.Start("ground");

    /// <summary>
    /// Fetched from the running game at each use, so Begin and the tests write to the same save
    /// that the choice reads.
    /// </summary>
    ServerAuthorityData Server => _driver.Find<SaveLoadDataManager>().Server;

    public void Dispose() => _driver.Dispose();

    /// <param name="cleared">
    /// The highest normal stage of the first chapter, its highest hard one, and the highest one of the second chapter;
    /// null where nothing is open.
    /// </param>
    [Theory]
    [InlineData(12, null, null, "main_001 Normal 13")]
    [InlineData(49, -1, -1, "main_001 Hard 0")]
    [InlineData(49, 49, -1, "main_001 Hard 49")]
    [InlineData(49, 3, 2, "main_002 Normal 3")]
    public void It_begins_behind_the_last_clear(int cleared, int? hard, int? second, string expected)
    {
        // -1 is an open track with nothing cleared. After normal stage 49 comes Hard 0, even with
        // the second chapter open; with hard stage 49 cleared too, it stays there. A clear in the
        // second chapter wins over open hard stages: 2 cleared there gives stage 3.
        StageChoice choice = Begin(cleared, hard, second);
        Assert.Equal(expected, Told(choice));
    }

    /// <summary>
    /// Steps go from Normal 49 to Hard 0 and back, but not across chapters: that takes Turn, which
    /// lands on the first open stage, here Normal 0. Neither end may offer a way further.
    /// </summary>
    [Fact]
    public void Hard_stages_lie_behind_the_last_normal_one_and_back()
    {
        StageChoice choice = Begin(49, -1, -1);
        Assert.False(choice.CanStep(1));
        Assert.True(choice.Step(-1));
        Assert.Equal("main_001 Normal 49", Told(choice));
        Assert.True(choice.Step(1));
        Assert.Equal("main_001 Hard 0", Told(choice));
        Assert.True(choice.Turn(1));
        Assert.Equal("main_002 Normal 0", Told(choice));
        Assert.False(choice.CanStep(-1));
        Assert.False(choice.CanTurn(1));
        Assert.True(choice.CanTurn(-1));
    }

    [Theory]
    [InlineData(null, false, "main_001 Normal 13")]
    [InlineData(-1, true, "main_002 Normal 0")]
    public void It_leads_to_a_chapter_that_is_open(int? second, bool isOpen, string expected)
    {
        StageChoice choice = Begin(12, null, second);
        // The tuple is filled from left to right, so Told sees the choice after the attempt. A
        // refused chapter must leave it on stage 13.
        Assert.Equal((isOpen, expected), (choice.TrySelect("main_002"), Told(choice)));
    }

    /// <summary>The last route names only the chapter. A look back stays until more is cleared.</summary>
    [Fact]
    public void It_remembers_what_was_looked_at_until_something_is_cleared()
    {
        // Starts on 13; two steps back give 11, which a new beginning keeps. Once 13 is cleared,
        // 14 takes its place.
        StageChoice choice = Begin(12, null, null);
        choice.Step(-1);
        choice.Step(-1);
        choice.Remember();
        Assert.True(choice.Begin());
        Assert.Equal("main_001 Normal 11", Told(choice));
        Server.campaignProgress.tracks[0].highestClearedStageIndex = 13;
        Assert.True(choice.Begin());
        Assert.Equal("main_001 Normal 14", Told(choice));
        _driver.Find<SaveLoadDataManager>().Local.lastEnteredCampaignRoute = new()
        {
            chapterId = "main_001",
            stageIndex = 2,
        };
        choice.Step(-1);
        choice.Remember();
        Assert.True(choice.Begin());
        // Neither stage 2 of the entered route nor the 13 he looked at last is taken, but the one
        // behind the last clear.
        Assert.Equal("main_001 Normal 14", Told(choice));
    }

    StageChoice Begin(int cleared, int? hard, int? second)
    {
        // The normal track of the first chapter comes first, and the test of the remembered place
        // relies on that when it raises tracks[0]. A null for one of the others leaves its track
        // out altogether, which is not the same as -1.
        CampaignProgressData progress = new()
        {
            legacyMigrationCompleted = true,
            tracks =
            [
                new()
                {
                    chapterId = "main_001",
                    unlocked = true,
                    highestClearedStageIndex = cleared,
                },
            ],
        };
        if (hard is { } highest)
            progress.tracks.Add(
                new()
                {
                    chapterId = "main_001",
                    difficulty = Hard,
                    unlocked = true,
                    highestClearedStageIndex = highest,
                }
            );
        if (second is { } last)
            progress.tracks.Add(
                new()
                {
                    chapterId = "main_002",
                    difficulty = Normal,
                    unlocked = true,
                    highestClearedStageIndex = last,
                }
            );
        Server.campaignProgress = progress;
        var choice = new StageChoice { Catalog = CampaignCatalogData.LoadDefault() };
        Assert.True(choice.Begin());
        return choice;
    }

    /// <summary>
    /// A missing chapter gives an empty name, so the comparison fails with a readable text instead
    /// of an exception.
    /// </summary>
    static string Told(StageChoice choice) => $"{choice.Chapter?.chapterId} {choice.Difficulty} {choice.Stage}";
}
