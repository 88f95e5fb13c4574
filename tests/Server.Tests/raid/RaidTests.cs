using Server;
using Xunit;

public sealed class RaidTests : IAsyncLifetime
{
    const string Coin = "2039",
        FirstSeason = "borderBlockade_2026_s1",
        FirstBoard = "border_blockade_2026_s1",
        FirstLetter = "border_blockade_settlement_" + FirstBoard;

    const int SeasonDays = 30;

    /// <summary>Ahead of him are travellers, whom the server has put on the board.</summary>
    const int PlaceOfEasyVictory = 49;

    OneAccount _account = null;

    public async ValueTask InitializeAsync()
    {
        _account = await OneAccount.Start();
        // The first season began two days ago.
        _account.Clock.AdjustTime(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero));
    }

    public ValueTask DisposeAsync() => _account.DisposeAsync();

    [Fact]
    public async Task Nobody_fights_before_he_may_or_without_a_party()
    {
        Assert.Equal("BORDER_BLOCKADE_STAGE_4_LOCKED", (await Begin("Easy", "first")).error);
        await _account.WinFirst(4);
        Assert.Equal("BORDER_BLOCKADE_DIFFICULTY_LOCKED", (await Begin("Hard", "a")).error);
        Assert.Equal("BORDER_BLOCKADE_DIFFICULTY_LOCKED", (await Begin("1", "a")).error);
        Assert.Equal("ERR_PARTY_REQUIRED", (await Begin("Easy", "a", PlayerType.Archer)).error);
        Assert.Equal("ERR_PARTY_REQUIRED", (await Begin("Easy", "a", PlayerType.Mage, PlayerType.Mage)).error);
        Assert.Equal("BORDER_BLOCKADE_EVENT_NOT_ACTIVE", (await Begin("Easy", "a", eventId: "other")).error);
    }

    [Fact]
    public async Task A_season_tells_what_is_open_to_somebody_new()
    {
        await _account.WinFirst(4);
        BorderBlockadeSeasonStatus season = await Season();
        Assert.Equal(
            (FirstSeason, "border_blockade_season_1", Coin),
            (season.eventId, season.clientConfigId, season.rewardItemId)
        );
        Assert.Equal(2, season.nextEnterableDifficulty);
        Assert.Equal((true, false), (season.dailyBonusClaimable, season.participationBonusClaimable));
    }

    [Fact]
    public async Task Three_keys_are_three_fights()
    {
        await _account.WinFirst(4);
        foreach (int left in (int[])[2, 1, 0])
            Assert.Equal(left, (await Begin("Easy", $"{left}")).dimensionKey);
        Assert.Equal("NOT_ENOUGH_DIMENSION_KEY", (await Begin("Easy", "fourth")).error);
    }

    /// <summary>The first answer was lost, and by now the player wants another difficulty.</summary>
    [Fact]
    public async Task Whoever_asks_again_for_his_fight_pays_once_and_may_choose_another_difficulty()
    {
        await _account.WinFirst(4);
        BorderBlockadeBeginRunResponse first = await Begin("Easy", "first");
        Assert.Equal((true, 2, false), (first.ok, first.dimensionKey, first.idempotent));
        BorderBlockadeBeginRunResponse again = await Begin("Normal", "first");
        Assert.Equal((true, 2, true), (again.ok, again.dimensionKey, again.idempotent));
        _account.WaitMinutes(1.5);
        long health = Health(BorderBlockadeDifficulty.Normal);
        Assert.Equal("Normal", (await End("first", "clear", health, health)).highestDifficultyCleared);
    }

    [Fact]
    public async Task A_victory_pays_counts_for_the_ranking_and_opens_the_next_difficulty()
    {
        await _account.WinFirst(4);
        await Begin("Normal", "first");
        _account.WaitMinutes(1.5);
        long health = Health(BorderBlockadeDifficulty.Normal),
            score = health + health / 3;
        BorderBlockadeSubmitRunResponse won = await End("first", "clear", health, score);
        Assert.Equal((40, 40), (won.awardedCoin, won.rewardBalance));
        Assert.Equal("Normal", won.highestDifficultyCleared);
        Assert.Equal((true, score), (won.leaderboardNewBest, won.leaderboardBestScore));
        Assert.True(won.participationBonusClaimable);
        BorderBlockadeSeasonStatus now = await Season();
        Assert.Equal((3, 40, 40), (now.nextEnterableDifficulty, now.dailyDropCount, now.rewardBalance));
    }

    [Fact]
    public async Task A_fight_has_one_result()
    {
        await _account.WinFirst(4);
        await Win("first", BorderBlockadeDifficulty.Normal);
        long health = Health(BorderBlockadeDifficulty.Normal);
        Assert.True((await End("first", "clear", health, health * 2)).idempotent);
        Assert.Equal("BORDER_BLOCKADE_BEGIN_IDEMPOTENCY_CONFLICT", (await Begin("Normal", "first")).error);
        Assert.Contains(
            "ALREADY_EXISTS",
            await OneAccount.Refusal(() => End("first", "clear", health, health, key: "other"))
        );
        Assert.Equal(40, (await Season()).rewardBalance);
    }

    [Fact]
    public async Task Half_of_the_damage_pays_half_of_the_coins_and_a_worse_score_changes_nothing()
    {
        await _account.WinFirst(4);
        BorderBlockadeSubmitRunResponse won = await Win("first", BorderBlockadeDifficulty.Normal);
        await Begin("Normal", "second");
        long half = Health(BorderBlockadeDifficulty.Normal) / 2;
        BorderBlockadeSubmitRunResponse lost = await End("second", "death", half, half);
        Assert.Equal(
            (20, 40 + 20, false, won.leaderboardBestScore),
            (lost.awardedCoin, lost.rewardBalance, lost.leaderboardNewBest, lost.leaderboardBestScore)
        );
    }

    [Fact]
    public async Task What_no_honest_game_sends_is_refused()
    {
        await _account.WinFirst(4);
        await Begin("Easy", "x");
        _account.WaitMinutes(1);
        long health = Health(BorderBlockadeDifficulty.Easy);
        await Refuse("more than a victory can bring", "clear", health, health * 2 + 1);
        await Refuse("a victory over half the boss", "clear", health / 2, health / 2);
        await Refuse("more damage than the boss has health", "death", health * 2, health * 2);
        await Refuse("more points than damage in a defeat", "death", 100, 150);
        await Refuse("longer than since it began", "death", 100, 100, seconds: 90);
        await Refuse("an end before the beginning", "clear", health, health, clearMs: -1);
        await Refuse("a look that he doesn't own", "clear", health, health, look: 3);
        await Refuse("no end that there is", "won", health, health);
        Assert.Contains("NOT_FOUND", await OneAccount.Refusal(() => End("never paid", "death", 0, 0)));
        // The clock was ahead when he began.
        _account.WaitMinutes(-60);
        Assert.Equal(20, (await End("x", "clear", health, health * 2, 50)).awardedCoin);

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
        await _account.WinFirst(4);
        BorderBlockadeClaimDailyBonusResponse daily = await Daily("1");
        Assert.Equal(
            (true, 30, 30, false),
            (daily.ok, daily.grantedAmount, daily.rewardBalance, daily.dailyBonusClaimable)
        );
        BorderBlockadeClaimDailyBonusResponse twice = await Daily("2");
        Assert.Equal((false, 0), (twice.ok, twice.grantedAmount));
        Assert.False((await TakeBonus("1")).ok);
        await Begin("Easy", "one");
        await End("one", "timeout", 1, 1);
        BorderBlockadeClaimParticipationBonusResponse joined = await TakeBonus("2");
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
        _account.WaitDays(1);
        Assert.True((await Daily("next day")).ok);
    }

    [Fact]
    public async Task A_new_season_begins_anew_and_leaves_him_his_coins()
    {
        await _account.WinFirst(4);
        await Win("early", BorderBlockadeDifficulty.Normal);
        Assert.True((await TakeBonus("early")).ok);
        _account.WaitDays(SeasonDays);
        BorderBlockadeSeasonStatus next = await Season();
        Assert.Equal(
            ("borderBlockade_2027_s2", 2, false, 40 + 100),
            (next.eventId, next.nextEnterableDifficulty, next.participationBonusClaimed, next.rewardBalance)
        );
    }

    [Fact]
    public async Task A_result_that_comes_after_its_season_pays_and_counts_for_nothing_else()
    {
        await _account.WinFirst(4);
        await Begin("Easy", "late");
        long health = Health(BorderBlockadeDifficulty.Easy);
        _account.WaitDays(SeasonDays);
        BorderBlockadeSubmitRunResponse late = await End("late", "clear", health, health);
        Assert.Equal((20, "", false), (late.awardedCoin, late.highestDifficultyCleared, late.leaderboardUpdated));
    }

    [Fact]
    public async Task A_season_has_a_ranking_of_its_own()
    {
        await _account.WinFirst(4);
        BorderBlockadeGetActiveEventsResponse overview = await Overview();
        Assert.Equal((true, 1), (overview.rankingAvailable, overview.seasonNumber));
        Assert.Equal((FirstBoard, ""), (overview.currentContentSeasonId, overview.latestCompletedContentSeasonId));
        await Win("one");
        LeaderboardGetResponse board = await Ranking(FirstBoard);
        Assert.Equal((1, true, ""), (board.seasonNumber, board.readOnly, board.resultState));
        Assert.Equal(PlaceOfEasyVictory, board.myRank);
        Assert.Equal(2 * Health(BorderBlockadeDifficulty.Easy), board.myEntry.scorePrimary);
        Assert.Equal("40,560", board.myEntry.scoreText);
    }

    [Fact]
    public async Task When_a_season_is_over_each_finds_a_letter_with_the_gifts_of_his_place()
    {
        await _account.WinFirst(4);
        await Win("one");
        Assert.DoesNotContain(await _account.Letters(), static letter =>
            letter.mailId.StartsWith("border_", StringComparison.Ordinal)
        );
        _account.WaitDays(SeasonDays);
        MailboxBackendEntry letter = Assert.Single(await _account.Letters(), static letter =>
            letter.mailId == FirstLetter
        );
        Assert.Equal("Border Blockade, season 1", letter.subject);
        Assert.Equal($"The border held! Your final rank: {PlaceOfEasyVictory}.", letter.body);
        Assert.Equal(500, Assert.Single(letter.rewards).count);
        Assert.Contains(
            "raid_season_1_silver",
            (await _account.Ask<ProfileGetMineResponse>("profileGetMine")).profile.ownedProfileFrameIds
        );
        // Nobody gets a letter for a season in which he hasn't fought.
        _account.WaitDays(SeasonDays);
        Assert.DoesNotContain(await _account.Letters(), static letter =>
            letter.mailId.StartsWith("border_blockade_settlement_border_blockade_2027", StringComparison.Ordinal)
        );
    }

    [Fact]
    public async Task The_ranking_of_an_old_season_can_still_be_read_and_there_is_none_of_one_to_come()
    {
        await _account.WinFirst(4);
        await Win("one");
        _account.WaitDays(SeasonDays);
        LeaderboardGetResponse old = await Ranking(FirstBoard);
        Assert.Equal(("final", true), (old.resultState, old.readOnly));
        Assert.True((await Ranking("border_blockade_2027_s3")).unsupported);
    }

    public static TheoryData<int> LaterSeasons =>
        [.. Enumerable.Range(2, SteadyContent.Read().All<RaidConfig>().Count() - 1)];

    [Theory, MemberData(nameof(LaterSeasons))]
    public async Task Each_season_has_a_nightmare_and_pays_with_a_frame_of_its_own(int number)
    {
        await _account.WinFirst(4);
        _account.WaitDays((number - 1) * SeasonDays);
        BorderBlockadeSeasonStatus season = await Season();
        Assert.Equal(
            ($"borderBlockade_2027_s{number}", $"border_blockade_season_{number}"),
            (season.eventId, season.clientConfigId)
        );
        await Win("one", eventId: season.eventId);
        Assert.Equal(
            "BORDER_BLOCKADE_DIFFICULTY_LOCKED",
            (await Begin("Nightmare", "two", eventId: season.eventId)).error
        );
        // To developers all difficulties are open that there are.
        await _account.Server.MarkDeveloper(_account.Player.Identity.uid);
        Assert.True((await Begin("Nightmare", "two", eventId: season.eventId)).ok);
        _account.WaitDays(SeasonDays);
        Assert.Contains(await _account.Letters(), letter => letter.subject == $"Border Blockade, season {number}");
        Assert.Equal(
            [$"raid_season_{number}_silver"],
            (await _account.Ask<ProfileGetMineResponse>("profileGetMine")).profile.ownedProfileFrameIds.Where(
                static frame => frame.StartsWith("raid_", StringComparison.Ordinal)
            )
        );
    }

    [Fact]
    public async Task A_season_that_was_over_by_a_wrong_clock_goes_on()
    {
        await _account.WinFirst(4);
        await Win("one", BorderBlockadeDifficulty.Normal);
        DateTimeOffset right = _account.Clock.GetUtcNow();
        _account.WaitDays(SeasonDays);
        BorderBlockadeSeasonStatus next = await Season();
        Assert.Equal(
            ("borderBlockade_2027_s2", 2, true),
            (next.eventId, next.nextEnterableDifficulty, await HasLetter())
        );
        _account.Clock.AdjustTime(right);
        BorderBlockadeSeasonStatus now = await Season();
        Assert.Equal(
            (FirstSeason, 3, 40, false),
            (now.eventId, now.nextEnterableDifficulty, now.dailyDropCount, await HasLetter())
        );
        _account.WaitDays(SeasonDays);
        Assert.True(await HasLetter());

        async Task<bool> HasLetter() =>
            (await _account.Letters()).Exists(static letter => letter.mailId == FirstLetter);
    }

    Task<BorderBlockadeClaimDailyBonusResponse> Daily(string key) =>
        _account.Ask<BorderBlockadeClaimDailyBonusResponse>(
            "gameBorderBlockadeClaimDailyBonus",
            new BorderBlockadeClaimDailyBonusRequest { eventId = FirstSeason, idempotencyKey = key }
        );

    Task<BorderBlockadeClaimParticipationBonusResponse> TakeBonus(string key) =>
        _account.Ask<BorderBlockadeClaimParticipationBonusResponse>(
            "gameBorderBlockadeClaimParticipationBonus",
            new BorderBlockadeClaimParticipationBonusRequest { eventId = FirstSeason, idempotencyKey = key }
        );

    /// <summary>Wins a fight with the best score that there can be.</summary>
    async Task<BorderBlockadeSubmitRunResponse> Win(
        string attempt,
        BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy,
        string eventId = FirstSeason
    )
    {
        await Begin($"{difficulty}", attempt, eventId: eventId);
        _account.WaitMinutes(2);
        long health = Health(difficulty);
        return await End(attempt, "clear", health, health * 2);
    }

    static long Health(BorderBlockadeDifficulty difficulty) =>
        OneAccount.Content.All<RaidConfig>().First().HealthAt(difficulty);

    async Task<BorderBlockadeSeasonStatus> Season() => (await Overview()).seasons[0];

    Task<BorderBlockadeGetActiveEventsResponse> Overview() =>
        _account.Ask<BorderBlockadeGetActiveEventsResponse>(
            "gameBorderBlockadeGetActiveEvents",
            new BorderBlockadeGetActiveEventsRequest()
        );

    Task<LeaderboardGetResponse> Ranking(string season) =>
        _account.Ask<LeaderboardGetResponse>(
            "gameBorderBlockadeLeaderboardGet",
            new LeaderboardGetRequest
            {
                category = "border_blockade",
                seasonId = season,
                contentSeasonId = season,
                contextRadius = 1,
            }
        );

    Task<BorderBlockadeBeginRunResponse> Begin(
        string difficulty,
        string attempt,
        PlayerType first = PlayerType.Warrior,
        PlayerType? second = null,
        string eventId = FirstSeason
    ) =>
        _account.Ask<BorderBlockadeBeginRunResponse>(
            "gameBorderBlockadeBeginRun",
            new BorderBlockadeBeginRunRequest
            {
                eventId = eventId,
                difficulty = difficulty,
                attemptId = attempt,
                idempotencyKey = "bb:begin:" + attempt,
                party = second is { } other ? [(int)first, (int)other] : [(int)first],
            }
        );

    Task<BorderBlockadeSubmitRunResponse> End(
        string attempt,
        string result,
        long damage,
        long score,
        double seconds = 0,
        int look = 0,
        string? key = null,
        int clearMs = 0
    ) =>
        _account.Ask<BorderBlockadeSubmitRunResponse>(
            "gameBorderBlockadeSubmitRun",
            new BorderBlockadeSubmitRunRequest
            {
                attemptId = attempt,
                result = result,
                idempotencyKey = key ?? "bb:submit:" + attempt,
                score = new()
                {
                    finalScore = score,
                    clearTimeMilliseconds = clearMs,
                    damageDealt = damage,
                    bossMaxHp = damage,
                },
                combatLog = new()
                {
                    wallElapsedMilliseconds = (long)(seconds * 1000),
                    party = [new() { characterType = (int)PlayerType.Warrior, skinIndex = look }],
                },
            }
        );
}
