using Xunit;

public sealed class RankingsTests : IAsyncLifetime
{
    const string Power = "combat_power",
        Challenge = "challenge_mode",
        Feats = "achievement_score";

    OneAccount _account = null;

    public async ValueTask InitializeAsync()
    {
        _account = await OneAccount.Start();
        _account.Clock.AdjustTime(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero));
    }

    public ValueTask DisposeAsync() => _account.DisposeAsync();

    [Fact]
    public async Task Whoever_has_no_place_sees_the_first_hundred_and_whoever_has_one_his_neighbours()
    {
        foreach (
            (string board, string first, string last) in ((string, string, string)[])
                [(Power, "20,000", "451"), (Challenge, "Lv.15 / 10F", "Lv.3 / 1F"), (Feats, "8,925", "1,200")]
        )
        {
            LeaderboardGetResponse told = await Get(board);
            Assert.Equal(
                (true, 3, 101, false, null, 0, board, false),
                (
                    told.ok,
                    told.entries.Count,
                    told.contextEntries.Count,
                    told.contextEllipsis,
                    told.myEntry,
                    told.myRank,
                    told.boardId,
                    told.canViewGlobal
                )
            );
            Assert.Equal(
                (first, 1, 4, last),
                (
                    told.entries[0].scoreText,
                    told.entries[0].rank,
                    told.contextEntries[0].rank,
                    told.contextEntries[^1].scoreText
                )
            );
            Assert.DoesNotContain(told.contextEntries, static one => one.isMe || one.displayName.Length is 0 or > 12);
        }
        Assert.True((await Submit(Power, 340)).updated);
        LeaderboardGetResponse mine = await Get(Power, radius: 2);
        Assert.Equal(
            (111, "340", true, true),
            (mine.myRank, mine.myEntry?.scoreText, mine.myEntry?.isMe, mine.contextEllipsis)
        );
        Assert.Equal([109, 110, 111, 112, 113], mine.contextEntries.Select(static one => one.rank));
        // One of the travellers has left for him.
        Assert.Equal(120, (await Get(Power)).contextEntries[^1].rank);
        Assert.True((await Get("other")).unsupported);
        // Others see his new name at once, and he keeps his place.
        Assert.True(
            (
                await _account.Ask<ProfileUpdateDisplayNameResponse>(
                    "profileUpdateDisplayName",
                    new ProfileUpdateDisplayNameRequest { displayName = "José" }
                )
            ).leaderboardSnapshotPatched
        );
        Assert.Equal(
            (111, "José", "340"),
            await Get(Power) is { myEntry: { } renamed }
                ? (renamed.rank, renamed.displayName, renamed.scoreText)
                : default
        );
    }

    [Fact]
    public async Task Nobody_stands_higher_than_what_he_owns_and_his_best_counts()
    {
        Assert.True((await Submit(Power, 2_000_000_000)).updated);
        LeaderboardGetResponse cheat = await Get(Power);
        Assert.InRange(cheat.myEntry.scorePrimary, 380, 500);
        Assert.False((await Submit(Power, 300)).updated);
        Assert.Equal(cheat.myEntry.scorePrimary, (await Get(Power)).myEntry.scorePrimary);
        foreach (
            (string board, int first, int second) in ((string, int, int)[])
                [(Challenge, 15, 40), (Feats, 9000, 0), ("border_blockade", 9000, 0)]
        )
        {
            LeaderboardSubmitResponse answer = await Submit(board, first, second);
            Assert.Equal((true, false, "NO_SCORE"), (answer.ok, answer.updated, answer.reason));
        }
        Assert.Null((await Get(Challenge)).myEntry);
    }

    Task<LeaderboardGetResponse> Get(string board, int radius = 50) =>
        _account.Ask<LeaderboardGetResponse>(
            "gameLeaderboardGet",
            new LeaderboardGetRequest
            {
                category = board,
                seasonId = "all_time",
                contextRadius = radius,
            }
        );

    Task<LeaderboardSubmitResponse> Submit(string board, int first, int second = 0) =>
        _account.Ask<LeaderboardSubmitResponse>(
            "gameLeaderboardSubmit",
            new LeaderboardSubmitRequest
            {
                category = board,
                scorePrimary = first,
                scoreSecondary = second,
            }
        );
}
