/*
 * Tests the raid within its first season: who may begin a fight, what its result pays, which
 * results are refused and how the bonuses are claimed. A fight is begun under a name with Begin
 * and reported under the same name with End, both inherited from RaidPlayer; Win stands for a
 * whole victory. Both requests may be repeated, so many tests send one twice and compare keys,
 * coins or scores. An account has to win its first four stages before the raid lets it in.
 */
using Server;
using Xunit;

public sealed class RaidTests : RaidPlayer
{
    const string Coin = "2039";

    [Fact]
    public async Task Nobody_fights_before_he_may_or_without_a_party()
    {
        // This has to come before WinFirst, as the lock is gone once four stages are won.
        Assert.Equal("BORDER_BLOCKADE_STAGE_4_LOCKED", (await Begin("Easy", "first")).error);
        await Account.WinFirst(4);
        Assert.Equal("BORDER_BLOCKADE_DIFFICULTY_LOCKED", (await Begin("Hard", "a")).error);
        // A difficulty goes by its name, and a digit in its place is refused like a locked one.
        Assert.Equal("BORDER_BLOCKADE_DIFFICULTY_LOCKED", (await Begin("1", "a")).error);
        // Neither an Archer by himself nor a Mage named twice makes a party.
        Assert.Equal("ERR_PARTY_REQUIRED", (await Begin("Easy", "a", PlayerType.Archer)).error);
        Assert.Equal("ERR_PARTY_REQUIRED", (await Begin("Easy", "a", PlayerType.Mage, PlayerType.Mage)).error);
        Assert.Equal("BORDER_BLOCKADE_EVENT_NOT_ACTIVE", (await Begin("Easy", "a", eventId: "other")).error);
    }

    [Fact]
    public async Task A_season_tells_what_is_open_to_somebody_new()
    {
        await Account.WinFirst(4);
        BorderBlockadeSeasonStatus season = await Season();
        Assert.Equal(
            (FirstSeason, "border_blockade_season_1", Coin),
            (season.eventId, season.clientConfigId, season.rewardItemId)
        );
        // On 2, Normal is open at once, without a victory on Easy, while Hard is still locked.
        Assert.Equal(2, season.nextEnterableDifficulty);
        // The daily bonus waits for him without a fight, but that for taking part needs one.
        Assert.Equal((true, false), (season.dailyBonusClaimable, season.participationBonusClaimable));
    }

    [Fact]
    public async Task Three_keys_are_three_fights()
    {
        await Account.WinFirst(4);
        // Each fight has a name of its own, because a repeated name would be taken for the same
        // fight and cost no key.
        foreach (int left in (int[])[2, 1, 0])
            Assert.Equal(left, (await Begin("Easy", $"{left}")).dimensionKey);
        Assert.Equal("NOT_ENOUGH_DIMENSION_KEY", (await Begin("Easy", "fourth")).error);
    }

    /// <summary>The first answer was lost, and by now the player wants another difficulty.</summary>
    [Fact]
    public async Task Whoever_asks_again_for_his_fight_pays_once_and_may_choose_another_difficulty()
    {
        await Account.WinFirst(4);
        BorderBlockadeBeginRunResponse first = await Begin("Easy", "first");
        Assert.Equal((true, 2, false), (first.ok, first.dimensionKey, first.idempotent));
        // The name is the same, so the count of keys stays at 2, but the new difficulty replaces
        // the old one.
        BorderBlockadeBeginRunResponse again = await Begin("Normal", "first");
        Assert.Equal((true, 2, true), (again.ok, again.dimensionKey, again.idempotent));
        Account.WaitMinutes(1.5);
        long health = Health(BorderBlockadeDifficulty.Normal);
        // The result is measured by the health on Normal and counted for Normal, which shows that
        // the server has kept the second choice.
        Assert.Equal("Normal", (await End("first", "clear", health, health)).highestDifficultyCleared);
    }

    [Fact]
    public async Task A_victory_pays_counts_for_the_ranking_and_opens_the_next_difficulty()
    {
        await Account.WinFirst(4);
        await Begin("Normal", "first");
        Account.WaitMinutes(1.5);
        // With a health of 900 the score would be 900 + 300 = 1200: above the damage, which a
        // victory allows, and below the limit of twice the health.
        long health = Health(BorderBlockadeDifficulty.Normal),
            score = health + health / 3;
        BorderBlockadeSubmitRunResponse won = await End("first", "clear", health, score);
        Assert.Equal((40, 40), (won.awardedCoin, won.rewardBalance));
        Assert.Equal("Normal", won.highestDifficultyCleared);
        Assert.Equal((true, score), (won.leaderboardNewBest, won.leaderboardBestScore));
        Assert.True(won.participationBonusClaimable);
        BorderBlockadeSeasonStatus now = await Season();
        // The same 40 coins stand in the count of the day and in the balance, since this was his
        // first income.
        Assert.Equal((3, 40, 40), (now.nextEnterableDifficulty, now.dailyDropCount, now.rewardBalance));
    }

    [Fact]
    public async Task A_fight_has_one_result()
    {
        await Account.WinFirst(4);
        await Win("first", BorderBlockadeDifficulty.Normal);
        long health = Health(BorderBlockadeDifficulty.Normal);
        // A result with the same key is answered as a repetition, while the one with another key
        // below is refused.
        Assert.True((await End("first", "clear", health, health * 2)).idempotent);
        // Once its result is in, a fight can't be begun again under its name, unlike one that is
        // still open.
        Assert.Equal("BORDER_BLOCKADE_BEGIN_IDEMPOTENCY_CONFLICT", (await Begin("Normal", "first")).error);
        Assert.Contains(
            "ALREADY_EXISTS",
            await OneAccount.Refusal(() => End("first", "clear", health, health, key: "other"))
        );
        // The balance is that of a single victory on Normal, so none of the three attempts paid or
        // took anything.
        Assert.Equal(40, (await Season()).rewardBalance);
    }

    [Fact]
    public async Task Half_of_the_damage_pays_half_of_the_coins_and_a_worse_score_changes_nothing()
    {
        await Account.WinFirst(4);
        BorderBlockadeSubmitRunResponse won = await Win("first", BorderBlockadeDifficulty.Normal);
        await Begin("Normal", "second");
        long half = Health(BorderBlockadeDifficulty.Normal) / 2;
        BorderBlockadeSubmitRunResponse lost = await End("second", "death", half, half);
        // Half of the health as damage brings 20 of the 40 coins even in a defeat. The best score
        // is still that of the victory.
        Assert.Equal(
            (20, 40 + 20, false, won.leaderboardBestScore),
            (lost.awardedCoin, lost.rewardBalance, lost.leaderboardNewBest, lost.leaderboardBestScore)
        );
    }

    /// <summary>Without a line at its end, a fight takes nothing from the day on which the player comes back.</summary>
    [Fact]
    public async Task Coins_count_for_the_day_on_which_their_fight_began()
    {
        await Account.WinFirst(4);
        await Begin("Easy", "late");
        Account.WaitDays(3);
        long health = Health(BorderBlockadeDifficulty.Easy);
        BorderBlockadeSubmitRunResponse late = await End("late", "clear", health, health);
        // The 20 coins are paid, but the count of the present day stays at 0, as the fight began
        // three days before.
        Assert.Equal((20, 0), (late.awardedCoin, late.dailyDropCount));
        // A fight begun today does count, and the 20 coins paid late aren't added to it.
        Assert.Equal(20, (await Win("today")).dailyDropCount);
    }

    [Fact]
    public async Task What_no_honest_game_sends_is_refused()
    {
        await Account.WinFirst(4);
        await Begin("Easy", "x");
        Account.WaitMinutes(1);
        long health = Health(BorderBlockadeDifficulty.Easy);
        // The limit itself is allowed: with a health of 1000 a score of 2000 passes, as the last
        // check of this test shows, and 2001 is refused.
        await Refuse("more than a victory can bring", "clear", health, health * 2 + 1);
        await Refuse("a victory over half the boss", "clear", health / 2, health / 2);
        await Refuse("more damage than the boss has health", "death", health * 2, health * 2);
        // In a defeat the score may not exceed the damage, though in a victory it may.
        await Refuse("more points than damage in a defeat", "death", 100, 150);
        await Refuse("an end before the beginning", "clear", health, health, clearMs: -1);
        await Refuse("a look that he doesn't own", "clear", health, health, look: 3);
        await Refuse("no end that there is", "won", health, health);
        // No fight was begun under this name, so there is nothing to which the result could
        // belong.
        Assert.Contains("NOT_FOUND", await OneAccount.Refusal(() => End("never paid", "death", 0, 0)));
        // It may be true later, and the game sends it again.
        Assert.Contains("TOO_EARLY", await OneAccount.Refusal(() => End("x", "death", 100, 100, seconds: 90)));
        // The clock was ahead when he began.
        Account.WaitMinutes(-60);
        // The account's clock now stands before the beginning of the fight, and the result is
        // taken all the same. That it pays in full also shows that the refused results have left
        // the fight open.
        Assert.Equal(20, (await End("x", "clear", health, health * 2, 50)).awardedCoin);

        // The defaults are those of an acceptable result, so each call spoils one thing alone. The
        // first argument is the message shown if that case isn't refused as expected.
        async Task Refuse(
            string why,
            string result,
            long damage,
            long score,
            double seconds = 50,
            int look = 0,
            int clearMs = 0
        )
        {
            string refusal = await OneAccount.Refusal(() =>
                End("x", result, damage, score, seconds, look, clearMs: clearMs)
            );
            Assert.True(refusal.Contains("INVALID_ARGUMENT", StringComparison.Ordinal), why);
        }
    }

    [Fact]
    public async Task Bonuses_come_once_a_day_and_once_a_season()
    {
        await Account.WinFirst(4);
        BorderBlockadeClaimDailyBonusResponse daily = await Daily("1");
        Assert.Equal(
            (true, 30, 30, false),
            (daily.ok, daily.grantedAmount, daily.rewardBalance, daily.dailyBonusClaimable)
        );
        // A new key on the same day is no repetition, but it gets nothing either.
        BorderBlockadeClaimDailyBonusResponse twice = await Daily("2");
        Assert.Equal((false, 0), (twice.ok, twice.grantedAmount));
        // He hasn't fought yet, so there is no bonus for taking part.
        Assert.False((await TakeBonus("1")).ok);
        await Begin("Easy", "one");
        // One point of damage before the time runs out pays one coin and is enough to have taken
        // part.
        await End("one", "timeout", 1, 1);
        BorderBlockadeClaimParticipationBonusResponse joined = await TakeBonus("2");
        // The balance is made of the daily bonus, the coin of the fight and the bonus for taking
        // part: 30 + 1 + 100 = 131.
        Assert.Equal(
            (true, 100, 30 + 1 + 100, false, true),
            (
                joined.ok,
                joined.grantedAmount,
                joined.rewardBalance,
                joined.participationBonusClaimable,
                joined.participationBonusClaimed
            )
        );
        Assert.False((await TakeBonus("3")).ok);
        Account.WaitDays(1);
        Assert.True((await Daily("next day")).ok);
    }

    [Fact]
    public async Task A_bonus_that_was_claimed_just_before_midnight_leaves_that_of_the_new_day()
    {
        await Account.WinFirst(4);
        long midnight = GameDays.EndOf(Account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        // Three seconds into the new day, a request that was sent on the old one can still arrive.
        Account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(midnight).AddSeconds(3));
        // One millisecond before midnight still lies in the old day. The key of that day loses its
        // dashes, as the request carries it without them.
        string before = GameDays.KeyAt(midnight - 1).Replace("-", "", StringComparison.Ordinal);
        // The day is named in the request's key, so the bonus goes to the day before and that of
        // today can still be claimed.
        Assert.True((await Daily($"bb:daily:{FirstSeason}:{before}")).dailyBonusClaimable);
        // Both days have paid: 30 + 30.
        Assert.Equal(60, (await Daily("today")).rewardBalance);
        Assert.False((await Daily("again")).ok);
    }

    Task<BorderBlockadeClaimDailyBonusResponse> Daily(string key) =>
        Account.Ask<BorderBlockadeClaimDailyBonusResponse>(
            "gameBorderBlockadeClaimDailyBonus",
            new BorderBlockadeClaimDailyBonusRequest { eventId = FirstSeason, idempotencyKey = key }
        );
}
