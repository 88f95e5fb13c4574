/*
 * Checks the event's shells: a gift once a day, and what foes bring, up to 60 a day. Foes' shells
 * come either in the numbered reports of runs or, from older games, one grant at a time. Each test
 * has its own account and clock, and small helpers inside the tests send one request and return
 * the two values that matter. Status sums up the account in one line of text, which is compared
 * before and after.
 */
using Xunit;

public sealed class EventShellsTests
{
    [Fact]
    public async Task Each_day_has_a_gift_that_is_given_once()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("0 +150, 0 of 60, True", await Status(account));
        // The number is the balance and not the amount given. So 150 comes back for the second key
        // too, while the flag tells that the gift was taken already.
        Assert.Equal((150, false), await Claim("a"));
        Assert.Equal((150, true), await Claim("b"));
        Assert.Equal("150 +150, 0 of 60, False", await Status(account));
        // The waits add up to 1 and then 15 days. Missed days don't pile up: the balance stays and
        // one gift of 150 waits.
        foreach (int days in (int[])[1, 14])
        {
            account.WaitDays(days);
            Assert.Equal("150 +150, 0 of 60, True", await Status(account));
        }

        async Task<(int Shells, bool WasTaken)> Claim(string key)
        {
            EventShellClaimDailyBonusResponse told = await account.Ask<EventShellClaimDailyBonusResponse>(
                "eventShellClaimDailyBonus",
                new EventShellClaimDailyBonusRequest { idempotencyKey = key }
            );
            return (told.eventCoin, told.idempotent);
        }
    }

    /// <summary>Otherwise it would use up the gift of the new day.</summary>
    [Fact]
    public async Task A_gift_that_was_claimed_just_before_midnight_is_that_of_the_old_day()
    {
        await using OneAccount account = await OneAccount.Start();
        long midnight = GameDays.EndOf(account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(midnight).AddSeconds(3));
        // The key carries the day before midnight, and that decides which gift is taken. The new
        // day's gift is therefore still claimable, although 150 have been paid.
        EventShellClaimDailyBonusResponse told = await account.Ask<EventShellClaimDailyBonusResponse>(
            "eventShellClaimDailyBonus",
            new EventShellClaimDailyBonusRequest { idempotencyKey = $"shellDailyBonus:{GameDays.KeyAt(midnight - 1)}" }
        );
        Assert.Equal((150, true), (told.eventCoin, told.dailyBonusClaimable));
    }

    /// <summary>The game tells of them in the reports of its runs.</summary>
    [Fact]
    public async Task Foes_bring_sixty_shells_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((45, 0), await Report("run", 1, 45));
        // The second report is counted whole and not as the difference to the first: 45 + 45 is 30
        // over the limit, so 15 are counted. The limit is shared by the runs of a day, which
        // leaves nothing for the other one.
        Assert.Equal((15, 30), await Report("run", 2, 45));
        Assert.Equal((0, 5), await Report("other", 1, 5));
        // A report that is told again changes nothing.
        Assert.Equal((45, 0), await Report("run", 1, 45));
        // The repeated report was answered with its first result of 45, though the day was full.
        // The count still being 60 shows that it wasn't added again.
        Assert.Equal("60 +150, 60 of 60, True", await Status(account));
        account.WaitDays(1);
        Assert.Equal("60 +150, 0 of 60, True", await Status(account));
        // He had no line yesterday, and found more on another device.
        Assert.Equal((0, 5), await Report("late", 1, 5, secondsAgo: 24 * 3600));
        // The report below tells of yesterday, when nothing was counted yet. So it gets all 60,
        // whereas the one before it fell on a day that was full.
        account.WaitDays(1);
        Assert.Equal((60, 0), await Report("late", 2, 60, secondsAgo: 24 * 3600));
        // Two full days make 120. Today's count is still 0, since late shells are counted for the
        // day on which they were found.
        Assert.Equal("120 +150, 0 of 60, True", await Status(account));

        async Task<(int Counted, int TooMany)> Report(string run, int number, int shells, int secondsAgo = 0)
        {
            RunSubmitSessionReportResponse told = await account.Ask<RunSubmitSessionReportResponse>(
                "gameRunSubmitClientSessionReport",
                new RunSubmitSessionReportRequest
                {
                    runId = run,
                    reportSeq = number,
                    eventShellDropTotal = shells,
                    secondsAgo = secondsAgo,
                }
            );
            return (told.shellAppliedAmount, told.shellClampedAmount);
        }
    }

    [Fact]
    public async Task Older_games_tell_of_shells_one_by_one()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((10, false), await Grant("x", 10));
        Assert.Equal((0, true), await Grant("x", 10));
        // Of 99 only 50 fit beside the first 10. A known key is answered with 0 and true, a new
        // key on a full day with 0 and false, so the flag tells the two apart.
        Assert.Equal((50, false), await Grant("y", 99));
        Assert.Equal((0, false), await Grant("z", 1));
        Assert.Equal("60 +150, 60 of 60, True", await Status(account));

        async Task<(int Counted, bool WasKnown)> Grant(string key, int amount)
        {
            EventShellGrantMonsterDropResponse told = await account.Ask<EventShellGrantMonsterDropResponse>(
                "eventShellGrantMonsterDrop",
                new EventShellGrantMonsterDropRequest { idempotencyKey = key, amount = amount }
            );
            return (told.grantedAmount, told.idempotent);
        }
    }

    /// <summary>
    /// How many shells there are, what the gift adds, what foes have brought, and whether the gift waits.
    /// </summary>
    static async Task<string> Status(OneAccount account)
    {
        EventShellStatusResponse told = await account.Ask<EventShellStatusResponse>(
            "eventShellGetStatus",
            new EventShellStatusRequest()
        );
        // These values must hold at every call, so they are checked here and left out of the text.
        // The popup's end has to lie ahead of the account's clock and not of the real one.
        Assert.True(
            told is { ok: true, eventActive: true, monsterDropWeight: 60, monsterEmptyWeight: 80 }
                && told.popupEndsAtUtcMs > account.Clock.GetUtcNow().ToUnixTimeMilliseconds()
        );
        return $"{told.eventCoin} +{told.dailyBonusAmount}, {told.dailyDropCount} of {told.dailyDropCap}, "
            + $"{told.dailyBonusClaimable}";
    }
}
