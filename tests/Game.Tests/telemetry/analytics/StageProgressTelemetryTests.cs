/*
 * Reports one finished stage per case and compares the names of the events told, in their order,
 * with the expected line.
 */
using OutGame.Analytics;
using Xunit;

public sealed class StageProgressTelemetryTests
{
    /// <summary>
    /// The index counts from zero: 3 gives "stage4", and 49 is the last of 50, which also completes
    /// the chapter. On hard difficulty the event with the stage number is left out, and the chapter
    /// "side" has none either.
    /// </summary>
    [Theory]
    [InlineData("main_001", CampaignDifficulty.Normal, 3, "stage_progress chapter1_stage4")]
    [InlineData("main_001", CampaignDifficulty.Normal, 49, "stage_progress chapter1_stage50 chapter_complete")]
    [InlineData("main_001", CampaignDifficulty.Hard, 49, "stage_progress chapter_complete")]
    [InlineData("side", CampaignDifficulty.Normal, 0, "stage_progress")]
    public void Each_stage_has_its_event_and_the_last_one_ends_its_chapter(
        string chapter,
        CampaignDifficulty difficulty,
        int stage,
        string events
    )
    {
        var told = new ToldEvents();
        using var driver = GameDriver.Start(journal: new(told));
        // Drops what the start of the game told, so that Events[0] is the first event of the
        // report.
        told.Forget();
        StageProgressTelemetry.Report(
            new()
            {
                chapterId = chapter,
                difficulty = difficulty,
                stageIndex = stage,
            },
            50,
            12
        );
        Assert.Equal(events, string.Join(' ', told.Names));
        // The key keeps the index from zero, unlike the event name: stage 3 ends in ":3", not
        // ":4".
        Assert.Equal($"{chapter}:{difficulty.ToString().ToLowerInvariant()}:{stage}", told.Events[0]["stage_key"]);
        Assert.Equal("12", told.Events[0]["cumulative_play_time_sec"]);
    }
}
