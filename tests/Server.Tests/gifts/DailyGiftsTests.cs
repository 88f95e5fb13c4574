/*
 * Checks the daily gifts: which gift of a season may be taken on which day, and what happens to
 * repeated, late or postponed claims. AskForGift sends a claim and returns the whole answer, while
 * TakeGift wraps it with a fresh key and shortens the answer to one line. The tests move the
 * account's clock by days between claims. Gifts are numbered from 0 and have to be taken in order,
 * one a day, both in the ordinary season and in the one that welcomes newcomers.
 */
using Xunit;

public sealed class DailyGiftsTests
{
    const string Season = "daily_2026_normal";

    [Fact]
    public async Task Each_day_has_one_gift()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("not today", await TakeGift(account, 1));
        Assert.Equal("StarGem 20", await TakeGift(account, 0));
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 0));
        // The next gift in order is refused too, because today's has been taken. Before that, the
        // same number was refused for being out of turn.
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 1));
    }

    [Fact]
    public async Task A_repeated_answer_tells_whether_there_is_a_gift_today()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.False((await AskForGift(account, 0, "first")).idempotent);
        DailyClaimResponse again = await AskForGift(account, 0, "first");
        Assert.Equal((true, false), (again.idempotent, again.statusAfterClaim.canClaimToday));
        account.WaitDays(5);
        // A repetition grants nothing new, but its status is worked out for the present day. Five
        // days later the same key therefore reports that a gift is waiting.
        Assert.True((await AskForGift(account, 0, "first")).statusAfterClaim.canClaimToday);
    }

    [Fact]
    public async Task A_gift_that_was_taken_yesterday_leaves_todays()
    {
        await using OneAccount account = await OneAccount.Start();
        // The name of the day has to be taken before the clock moves on.
        string yesterday = GameDays.KeyAt(account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        account.WaitDays(1);
        Assert.True((await AskForGift(account, 0, "late", yesterday)).statusAfterClaim.canClaimToday);
        // Only once.
        Assert.False((await AskForGift(account, 1, "late again", yesterday)).statusAfterClaim.canClaimToday);
        Assert.Equal(GiftRefusals.AlreadyTaken, (await AskForGift(account, 2, "third", yesterday)).error);
    }

    [Fact]
    public async Task Whoever_stays_away_loses_no_gift_and_after_the_last_one_they_begin_anew()
    {
        string[] week =
        [
            "StarGem 20",
            "StarSeed 500",
            "GoldenKey 1",
            "StarGem 30",
            "Chocolate 1",
            "Grindstone 50",
            "CrystalStone 10",
        ];
        await using OneAccount account = await OneAccount.Start();
        List<string> gifts = [await TakeGift(account, 0)];
        account.WaitDays(5);
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 0));
        // Five days away cost one claim at most: the next gift is still number 1, not number 5.
        gifts.Add(await TakeGift(account, 1));
        // Days 2 to 13 bring 12 more gifts, which makes 14 with the two before, the same week
        // twice over.
        for (int day = 2; day < 14; day++)
        {
            account.WaitDays(1);
            gifts.Add(await TakeGift(account, day));
        }
        Assert.Equal([.. week, .. week], gifts, StringComparer.OrdinalIgnoreCase);
        DailyStatusResponse full = await account.Ask<DailyStatusResponse>(
            "dailyGetStatus",
            new DailyStatusRequest { seasonId = Season }
        );
        Assert.Equal((14, 14, 14), (full.currentDay, full.claimedIndices.Count, full.seasonRewards.Count));
        // The season ends on the day of its last claim, whenever that is, as the five days away
        // have shown.
        Assert.Equal((false, full.lastClaimDate), (full.canClaimToday, full.endDate));
        account.WaitDays(1);
        // A day after the last gift the count starts again at number 0.
        Assert.Equal("StarGem 20", await TakeGift(account, 0));
    }

    /// <param name="everyDays">How often somebody new comes.</param>
    /// <param name="gifts">That he gets within forty days.</param>
    [Theory]
    [InlineData(1, 7)]
    [InlineData(7, 5)]
    public async Task Newcomers_get_seven_gifts_more_within_thirty_days(int everyDays, int gifts)
    {
        const string Welcome = "daily_dudi_welcome";
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        DailyOverviewResponse seasons = await account.Ask<DailyOverviewResponse>("dailyGetOverview");
        Assert.Equal([Season, Welcome], seasons.seasons.Select(static season => season.seasonId));
        string end = seasons.seasons[1].endDate;
        // About thirty days, with one to spare on either side, since a game day need not change
        // together with the UTC date.
        Assert.InRange(
            DateOnly.ParseExact(end, "yyyy-MM-dd").DayNumber
                - DateOnly.FromDateTime(account.Clock.GetUtcNow().UtcDateTime).DayNumber,
            29,
            31
        );
        int taken = 0;
        // The clock moves on after each round, also after a continue. Coming every 7 days means
        // days 0, 7, 14, 21, 28 and 35, of which the last is past the end, hence 5 gifts. Coming
        // daily, all 7 are taken in the first week.
        for (int day = 0; day < 40; day += everyDays, account.WaitDays(everyDays))
        {
            DailyStatusResponse now = await account.Ask<DailyStatusResponse>(
                "dailyGetStatus",
                new DailyStatusRequest { seasonId = Welcome }
            );
            if (now is not { ok: true, canClaimToday: true })
                continue;
            // All gifts wait until the same day, however many he has taken.
            Assert.Equal(end, now.endDate);
            DailyClaimResponse gift = await account.Ask<DailyClaimResponse>(
                "dailyClaimReward",
                new DailyClaimRequest
                {
                    seasonId = Welcome,
                    day = now.currentDay,
                    idempotencyKey = $"{day}",
                }
            );
            if (gift.ok)
                taken++;
        }
        Assert.Equal(gifts, taken);
        // After forty days the welcome season has left the overview and the ordinary one remains.
        Assert.Single((await account.Ask<DailyOverviewResponse>("dailyGetOverview")).seasons);
    }

    /// <summary>
    /// Both claims arrive on day 100, long after the season. The day on which the gift was taken
    /// decides: day 0 lies within it, while day 99 does not and is refused as an unknown season.
    /// </summary>
    [Theory]
    [InlineData(0, "")]
    [InlineData(99, GiftRefusals.UnknownSeason)]
    public async Task A_newcomer_who_stays_away_for_long_keeps_the_gift_that_he_took_in_time(
        int takenAfter,
        string error
    )
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        string takenOn = GameDays.KeyAt(account.Clock.GetUtcNow().AddDays(takenAfter).ToUnixTimeMilliseconds());
        account.WaitDays(100);
        Assert.Equal(error, (await AskForGift(account, 0, "late", takenOn, "daily_dudi_welcome")).error);
    }

    /// <summary>Takes a gift of the season. Returns what it was, or why there was none.</summary>
    static async Task<string> TakeGift(OneAccount account, int day)
    {
        // A new key for each call keeps the server from answering with an earlier claim, so a
        // refusal here comes from the rules of the day.
        DailyClaimResponse answer = await AskForGift(account, day, $"{Guid.NewGuid()}");
        return answer.ok ? $"{answer.rewards[0].itemId} {answer.rewards[0].count}" : answer.error;
    }

    static Task<DailyClaimResponse> AskForGift(
        OneAccount account,
        int day,
        string key,
        string takenOn = "",
        string season = Season
    ) =>
        account.Ask<DailyClaimResponse>(
            "dailyClaimReward",
            new DailyClaimRequest
            {
                seasonId = season,
                day = day,
                idempotencyKey = key,
                takenOn = takenOn,
            }
        );
}
