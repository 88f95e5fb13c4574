/*
 * Writes events through EventFile into files held by the test, waits for Finished and reads the
 * bytes back. One test fills the log until old lines are discarded, the other reopens it and makes
 * the disk refuse a write.
 */
using System.Text;
using System.Text.Json;
using OutGame.Analytics;
using Xunit;

public sealed class EventFileTests
{
    [Fact]
    public async Task A_hundred_thousand_events_leave_five_megabytes_of_whole_lines()
    {
        var files = new ForgetfulFiles();
        var file = new EventFile(files);
        for (int i = 0; i < 100_000; i++)
        {
            file.Write(
                "level_start",
                [
                    AnalyticsParam.Of("number", i),
                    AnalyticsParam.Of("level_name", "감옥 \"1\""),
                    AnalyticsParam.Of("ratio", double.NaN),
                    AnalyticsParam.Of("half", 0.5),
                ]
            );
            // A player's events never come so quickly that the disk can't follow.
            if (i % 10_000 == 0)
                await file.Finished;
        }
        await file.Finished;
        // The earlier file holds the older lines, so it has to come first for the numbers to rise.
        string[] lines = [.. Lines(EventFile.Earlier), .. Lines(EventFile.Name)];
        Assert.InRange(files.Read(EventFile.Earlier).Length + files.Read(EventFile.Name).Length, 2_500_000, 5_000_000);
        // The oldest lines are gone, so counting starts at whichever number is left. From there on
        // no number may be missing or repeated.
        int first = JsonDocument.Parse(lines[0]).RootElement.GetProperty("number").GetInt32();
        Assert.Equal(
            Enumerable.Range(first, lines.Length),
            lines.Select(static line => JsonDocument.Parse(line).RootElement.GetProperty("number").GetInt32())
        );
        // If 60,000 were the first number, 40,000 lines would have to follow, so the newest event
        // is there too.
        Assert.Equal(100_000, first + lines.Length);
        // JSON has no number for NaN, so it is written as text. Korean letters stay unescaped.
        Assert.Equal(
            """{"event":"level_start","number":99999,"level_name":"감옥 \"1\"","ratio":"NaN","half":0.5}""",
            lines[^1]
        );

        string[] Lines(string name) => Encoding.UTF8.GetString(files.Read(name)).TrimEnd('\n').Split('\n');
    }

    [Fact]
    public async Task It_goes_on_where_the_last_game_ended_and_a_full_disk_costs_only_what_it_refuses()
    {
        var files = new ForgetfulFiles();
        await Write("first");
        // With no calls left the files refuse work, so "lost" is dropped without harming the lines
        // before and after it.
        files.CallsLeft = 0;
        await Write("lost");
        files.CallsLeft = int.MaxValue;
        await Write("last");
        Assert.Equal(
            "{\"event\":\"first\"}\n{\"event\":\"last\"}\n",
            Encoding.UTF8.GetString(files.Read(EventFile.Name))
        );

        // Each call opens a new EventFile on the same files, as a newly started game would, and
        // must append.
        Task Write(string name)
        {
            var file = new EventFile(files);
            file.Write(name, []);
            return file.Finished;
        }
    }
}
