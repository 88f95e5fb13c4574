/*
 * Overfills the queue that holds events before a sink exists, then flushes it and checks what was
 * kept, dropped and logged.
 */
using OutGame.Analytics;
using Xunit;

public sealed class PendingEventsTests
{
    [Fact]
    public void Of_too_many_events_before_the_first_picture_the_first_hundred_are_written()
    {
        // With 26 dropped, the warnings come at 1 and 25. The 26th adds none.
        const int Kept = 100,
            Dropped = 26;
        using var driver = GameDriver.Start("ground");
        var told = new ToldEvents();
        var pending = new PendingEvents();
        for (int i = 0; i < Kept + Dropped; i++)
            pending.Add($"e{i}", []);
        // The log names the first one, and then every 25th.
        Assert.Equal(
            [1, 25],
            driver.Log.Warnings.Select(static warning => int.Parse(warning.Split("dropped ")[1].Split(' ')[0]))
        );
        pending.Flush(told);
        Assert.Equal(Enumerable.Range(0, Kept).Select(static i => $"e{i}"), told.Names);
        // The summary of the flush also counts the events that never got into the queue.
        Assert.EndsWith(
            $"FlushPendingEvents sent={Kept} failed=0 droppedBeforeInit={Dropped}",
            driver.Log.Warnings[^1]
        );
    }
}
