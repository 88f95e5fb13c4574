/*
 * Tests what the end of a raid season does to a player's progress, coins, ranking and mailbox. The
 * usual path is to win the first four stages with Account.WinFirst, fight through the helpers
 * inherited from RaidPlayer, move the account's clock by whole seasons and ask the server again.
 * What belongs to the old season, such as a fight or a place in the ranking, has to be made or
 * read before the clock moves. Ranking goes to the server with the id of one season, so that an
 * old one can be asked for as well as the present one.
 */
using System.Globalization;
using Server;
using Xunit;

public sealed class RaidSeasonsTests : RaidPlayer
{
    /// <summary>
    /// The letter's id is a prefix followed by the whole id of the ranking, so "border_blockade"
    /// stands in it twice.
    /// </summary>
    const string FirstBoard = "border_blockade_2026_s1",
        FirstLetter = "border_blockade_settlement_" + FirstBoard;

    /// <summary>
    /// A wait of this length leads from a day in one season to the same day of the next.
    /// </summary>
    const int SeasonDays = 30;

    [Fact]
    public async Task A_new_season_begins_anew_and_leaves_him_his_coins()
    {
        await Account.WinFirst(4);
        await Win("early", BorderBlockadeDifficulty.Normal);
        Assert.True((await TakeBonus("early")).ok);
        Account.WaitDays(SeasonDays);
        BorderBlockadeSeasonStatus next = await Season();
        // The balance is kept: 40 for the victory on Normal and 100 for the bonus. The open
        // difficulty falls back to 2, where a newcomer stands, and the bonus can be earned anew.
        Assert.Equal(
            ("borderBlockade_2027_s2", 2, false, 40 + 100),
            (next.eventId, next.nextEnterableDifficulty, next.participationBonusClaimed, next.rewardBalance)
        );
    }

    [Fact]
    public async Task A_result_that_comes_after_its_season_pays_and_counts_for_nothing_else()
    {
        await Account.WinFirst(4);
        // The fight has to begin before the wait, so that it belongs to the first season while its
        // result arrives in the second.
        await Begin("Easy", "late");
        long health = Health(BorderBlockadeDifficulty.Easy);
        Account.WaitDays(SeasonDays);
        BorderBlockadeSubmitRunResponse late = await End("late", "clear", health, health);
        // The 20 coins of a victory on Easy are paid, but no cleared difficulty is told and the
        // ranking stays as it is.
        Assert.Equal((20, "", false), (late.awardedCoin, late.highestDifficultyCleared, late.leaderboardUpdated));
    }

    [Fact]
    public async Task A_season_has_a_ranking_of_its_own()
    {
        await Account.WinFirst(4);
        BorderBlockadeGetActiveEventsResponse overview = await Overview();
        Assert.Equal((true, 1), (overview.rankingAvailable, overview.seasonNumber));
        Assert.Equal((FirstBoard, ""), (overview.currentContentSeasonId, overview.latestCompletedContentSeasonId));
        await Win("one");
        LeaderboardGetResponse board = await Ranking(FirstBoard);
        Assert.Equal((1, true, ""), (board.seasonNumber, board.readOnly, board.resultState));
        long score = 2 * Health(BorderBlockadeDifficulty.Easy);
        // The score is twice the health of the boss on Easy, the most that a victory may bring.
        // Its text has commas between the thousands whatever the culture of the machine.
        Assert.Equal(
            (score, score.ToString("N0", CultureInfo.InvariantCulture)),
            (board.myEntry.scorePrimary, board.myEntry.scoreText)
        );
        // He stands between two travellers, whom the server has put on the board.
        LeaderboardEntryDto[] near = [.. board.contextEntries];
        // Ranking asks for a radius of 1, which gives three entries: at rank 50 they would be 49,
        // 50 and 51.
        Assert.Equal([board.myRank - 1, board.myRank, board.myRank + 1], near.Select(static one => one.rank));
        // The traveller above may have the same score, but the one below has to have less.
        Assert.True(near[0].scorePrimary >= score && near[2].scorePrimary < score);
    }

    [Fact]
    public async Task When_a_season_is_over_each_finds_a_letter_with_the_gifts_of_his_place()
    {
        await Account.WinFirst(4);
        await Win("one");
        // The place is read while the season runs, because the letter must name this very rank
        // later.
        int place = (await Ranking(FirstBoard)).myRank;
        Assert.DoesNotContain(await Account.Letters(), static letter =>
            letter.mailId.StartsWith("border_", StringComparison.Ordinal)
        );
        Account.WaitDays(SeasonDays);
        // No call stands between the wait and the reading of the letters, so the letter has to be
        // there without a visit to the raid first.
        MailboxBackendEntry letter = Assert.Single(await Account.Letters(), static letter =>
            letter.mailId == FirstLetter
        );
        Assert.Equal("Border Blockade, season 1", letter.subject);
        Assert.Equal($"The border held! Your final rank: {place}.", letter.body);
        Assert.Equal(500, Assert.Single(letter.rewards).count);
        // The frame isn't among the rewards of the letter, which has a single one, but is found in
        // the profile.
        Assert.Contains(
            "raid_season_1_silver",
            (await Account.Ask<ProfileGetMineResponse>("profileGetMine")).profile.ownedProfileFrameIds
        );
        // Nobody gets a letter for a season in which he hasn't fought.
        Account.WaitDays(SeasonDays);
        // The start of the id is enough here, as it fits a letter for whatever season of that
        // year.
        Assert.DoesNotContain(await Account.Letters(), static letter =>
            letter.mailId.StartsWith("border_blockade_settlement_border_blockade_2027", StringComparison.Ordinal)
        );
    }

    [Fact]
    public async Task The_ranking_of_an_old_season_can_still_be_read_and_there_is_none_of_one_to_come()
    {
        await Account.WinFirst(4);
        await Win("one");
        Account.WaitDays(SeasonDays);
        LeaderboardGetResponse old = await Ranking(FirstBoard);
        Assert.Equal(("final", true), (old.resultState, old.readOnly));
        // One season has passed, so the second is running and the third has yet to begin.
        Assert.True((await Ranking("border_blockade_2027_s3")).unsupported);
    }

    /// <summary>
    /// Range takes a start and a count: with four seasons in the content it is Range(2, 3), which
    /// gives 2, 3 and 4. A season added to the content is tested without a change here.
    /// </summary>
    public static TheoryData<int> LaterSeasons =>
        [.. Enumerable.Range(2, SteadyContent.Read().All<RaidConfig>().Count() - 1)];

    [Theory, MemberData(nameof(LaterSeasons))]
    public async Task Each_season_has_a_nightmare_and_pays_with_a_frame_of_its_own(int number)
    {
        await Account.WinFirst(4);
        // The third season, for example, is reached after 2 * 30 = 60 days.
        Account.WaitDays((number - 1) * SeasonDays);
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
        await Account.Server.MarkDeveloper(Account.Player.Identity.uid);
        // The same fight "two" was refused a moment ago, and that refusal doesn't keep it from
        // beginning now.
        Assert.True((await Begin("Nightmare", "two", eventId: season.eventId)).ok);
        Account.WaitDays(SeasonDays);
        Assert.Contains(await Account.Letters(), letter => letter.subject == $"Border Blockade, season {number}");
        // The filter leaves out frames from elsewhere, and the comparison with a list of one also
        // proves that no second raid frame came along.
        Assert.Equal(
            [$"raid_season_{number}_silver"],
            (await Account.Ask<ProfileGetMineResponse>("profileGetMine")).profile.ownedProfileFrameIds.Where(
                static frame => frame.StartsWith("raid_", StringComparison.Ordinal)
            )
        );
    }

    [Fact]
    public async Task A_season_that_was_over_by_a_wrong_clock_goes_on()
    {
        await Account.WinFirst(4);
        await Win("one", BorderBlockadeDifficulty.Normal);
        // Kept so that the clock can be put back to the very moment after the victory.
        DateTimeOffset right = Account.Clock.GetUtcNow();
        Account.WaitDays(SeasonDays);
        BorderBlockadeSeasonStatus next = await Season();
        Assert.Equal(
            ("borderBlockade_2027_s2", 2, true),
            (next.eventId, next.nextEnterableDifficulty, await HasLetter())
        );
        Account.Clock.AdjustTime(right);
        BorderBlockadeSeasonStatus now = await Season();
        // Back in the first season, his progress (3 after a victory on Normal) and the 40 coins of
        // the day are there again, and the letter that he had already seen is gone until the
        // season ends once more.
        Assert.Equal(
            (FirstSeason, 3, 40, false),
            (now.eventId, now.nextEnterableDifficulty, now.dailyDropCount, await HasLetter())
        );
        Account.WaitDays(SeasonDays);
        Assert.True(await HasLetter());

        async Task<bool> HasLetter() => (await Account.Letters()).Exists(static letter => letter.mailId == FirstLetter);
    }

    Task<LeaderboardGetResponse> Ranking(string season) =>
        Account.Ask<LeaderboardGetResponse>(
            "gameBorderBlockadeLeaderboardGet",
            new LeaderboardGetRequest
            {
                category = "border_blockade",
                seasonId = season,
                contentSeasonId = season,
                contextRadius = 1,
            }
        );
}
