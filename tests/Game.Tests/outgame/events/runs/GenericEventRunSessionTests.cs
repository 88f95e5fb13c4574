/*
 * Checks the reckoning of a run's session without a game or a server: how many coins are shown for
 * a day, and what stays fixed once a settlement has been prepared.
 */
using Xunit;

public sealed class GenericEventRunSessionTests
{
    [Fact]
    public void The_coins_shown_are_those_of_the_day_and_of_all_open_runs_of_the_event()
    {
        GenericEventRunSession run = new()
        {
            eventId = "a",
            runId = "r",
            modeId = "Normal",
            begun = true,
            dropCount = 2,
            statusDayKey = "2026-01-01",
            status = new()
            {
                active = true,
                monsterDropEnabled = true,
                dailyDropCap = 10,
                dailyDropCount = 9,
            },
        };
        // On the first day the 9 of the status and the open 2 + 3 make 14, which the cap cuts to
        // 10. The 50 of the settled run and the 50 of event b are left out.
        List<GenericEventRunSession> runs =
        [
            run,
            new() { eventId = "a", dropCount = 3 },
            new()
            {
                eventId = "a",
                dropCount = 50,
                settled = true,
            },
            new() { eventId = "b", dropCount = 50 },
        ];

        // At most the day's ten; the next day begins with nothing but the open runs' two and three.
        Assert.Equal(10, run.GetMonsterDropDisplayCount(runs, "2026-01-01"));
        // The status is of the day before, so its 9 no longer counts.
        Assert.Equal(5, run.GetMonsterDropDisplayCount(runs, "2026-01-02"));
    }

    [Fact]
    public void A_run_is_settled_as_it_first_ended()
    {
        GenericEventRunSession run = new()
        {
            eventId = "a",
            runId = "r",
            modeId = "Normal",
            begun = true,
            dropCount = 2,
        };

        run.PrepareSettlement("defeated");
        // The first PrepareSettlement has fixed the reason and the 2 coins. Neither a later count
        // nor a second reason may change them, and no more scores are taken.
        run.dropCount = 9;
        run.PrepareSettlement("completed");

        Assert.Equal("defeated", run.pendingReason);
        Assert.Equal(2, run.pendingDropCount);
        Assert.False(run.RecordMinigameScore(5));
        Assert.Throws<ArgumentException>(() => run.PrepareSettlement("bored"));
    }
}
