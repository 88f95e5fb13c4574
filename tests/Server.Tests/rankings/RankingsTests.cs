/*
 * Tests the rankings as the game asks for them: the page that a player sees, the scores that he
 * may submit and the names on the board. Get and Submit send the same requests as a client for the
 * account that InitializeAsync has started. A submitted score is checked against what the account
 * owns, so the tests either send one within reach or look at what is left of one that is too high.
 * Much of what is seen beside the player's own entry are travellers, whose number stays in balance
 * with the players.
 */
using Server;
using Xunit;

public sealed class RankingsTests : IAsyncLifetime
{
    const string Power = "combat_power",
        Challenge = "challenge_mode",
        Feats = "achievement_score";

    /// <summary>
    /// The test framework makes an object of this class for each test and awaits InitializeAsync
    /// first, so no test sees the scores of another.
    /// </summary>
    OneAccount _account = null;

    public async ValueTask InitializeAsync() => _account = await OneAccount.Start();

    public ValueTask DisposeAsync() => _account.DisposeAsync();

    [Theory]
    [InlineData(Power, "20,000", "451")]
    [InlineData(Challenge, "Lv.15 / 10F", "Lv.3 / 1F")]
    [InlineData(Feats, "8,925", "1,200")]
    public async Task Whoever_has_no_place_sees_the_first_hundred(string board, string first, string last)
    {
        LeaderboardGetResponse told = await Get(board);
        Assert.True(told.ok);
        Assert.Equal(board, told.boardId);
        // The first three are told apart from the rest of the page, whose ranks go on at 4.
        Assert.Equal([1, 2, 3], told.entries.Select(static one => one.rank));
        // Range takes a start and a count, so these are ranks 4 to 104: 101 entries, as many as a
        // radius of 50 gives with 50 on both sides and one in the middle.
        Assert.Equal(Enumerable.Range(4, 101), told.contextEntries.Select(static one => one.rank));
        Assert.Equal((first, last), (told.entries[0].scoreText, told.contextEntries[^1].scoreText));
        // Without a score there is no entry of his own, and his rank is 0.
        Assert.Equal((null, 0), (told.myEntry, told.myRank));
        Assert.False(told.contextEllipsis || told.canViewGlobal);
        Assert.DoesNotContain(told.contextEntries, static one => one.isMe || one.displayName.Length is 0 or > 12);
    }

    [Fact]
    public async Task Whoever_has_a_place_sees_his_neighbours()
    {
        Assert.True((await Submit(Power, 340)).updated);
        LeaderboardGetResponse mine = await Get(Power, radius: 2);
        // The gap between the first three and his neighbours, who begin at rank 109, is told by
        // contextEllipsis.
        Assert.Equal(
            (111, "340", true, true),
            (mine.myRank, mine.myEntry?.scoreText, mine.myEntry?.isMe, mine.contextEllipsis)
        );
        Assert.Equal([109, 110, 111, 112, 113], mine.contextEntries.Select(static one => one.rank));
        // One of the travellers has made room for him.
        Assert.Equal(120, (await Get(Power)).contextEntries[^1].rank);
    }

    [Fact]
    public async Task The_first_of_all_sees_himself_however_few_neighbours_he_asks_for()
    {
        // There anybody may stand anywhere.
        await using GameServer server = await HostedServers.InMemory(
            new() { Content = OneAccount.Content, IsForDevelopers = true }
        );
        TestPlayer player = await TestPlayer.SignIn(server);
        await player.Ask<LeaderboardSubmitResponse>(
            "gameLeaderboardSubmit",
            new LeaderboardSubmitRequest { category = Power, scorePrimary = 1_000_000 }
        );
        LeaderboardGetResponse told = await player.Ask<LeaderboardGetResponse>(
            "gameLeaderboardGet",
            new LeaderboardGetRequest { category = Power, contextRadius = 1 }
        );
        // With a radius of 1 he would see ranks 1 and 2, which are among the first three and
        // aren't repeated as neighbours. His own entry is there nevertheless.
        Assert.Equal((1, "1,000,000", 0), (told.myRank, told.myEntry?.scoreText, told.contextEntries.Count));
    }

    [Theory]
    [InlineData(120, "")]
    [InlineData(126, "There may not be 126 travellers")]
    public void Designers_hear_of_a_number_of_travellers_that_leaves_no_room(int count, string told)
    {
        using var folder = new TestFolder();
        Directory.CreateDirectory(folder["rankings"]);
        // With two dollar signs a single brace is a plain character of the JSON and a double one
        // begins a value. The travellers are alike, as their number alone is tested.
        File.WriteAllText(
            Path.Combine(folder["rankings"], "rules.json"),
            $$"""{ "travellers": [{{string.Join(',', Enumerable.Repeat("""{ "name": "Ann" }""", count))}}] }"""
        );
        Exception? problem = Record.Exception(() => ServerContent.Read(folder.FullPath));
        // An empty text is contained in whatever message there is, so for 120 travellers it is the
        // next line that proves that nothing was thrown.
        Assert.Contains(told, problem?.Message ?? "", StringComparison.Ordinal);
        Assert.Equal(told.Length > 0, problem is not null);
    }

    [Fact]
    public async Task Others_see_a_new_name_at_once_and_its_owner_keeps_his_place()
    {
        await Submit(Power, 340);
        ProfileUpdateDisplayNameResponse answer = await _account.Ask<ProfileUpdateDisplayNameResponse>(
            "profileUpdateDisplayName",
            new ProfileUpdateDisplayNameRequest { displayName = "José" }
        );
        Assert.True(answer.leaderboardSnapshotPatched);
        LeaderboardEntryDto renamed = (await Get(Power)).myEntry;
        // Rank 111 is where a score of 340 stands under the old name as well.
        Assert.Equal((111, "José", "340"), (renamed.rank, renamed.displayName, renamed.scoreText));
    }

    [Fact]
    public async Task There_is_no_other_board() => Assert.True((await Get("other")).unsupported);

    [Fact]
    public async Task Nobody_stands_higher_than_what_he_owns_and_his_best_counts()
    {
        Assert.True((await Submit(Power, 2_000_000_000)).updated);
        LeaderboardGetResponse cheat = await Get(Power);
        // Of the two thousand million he keeps what his belongings allow. The score is taken and
        // cut down, not refused.
        Assert.InRange(cheat.myEntry.scorePrimary, 380, 500);
        // 300 lies within his reach but below his best, so it changes nothing.
        Assert.False((await Submit(Power, 300)).updated);
        Assert.Equal(cheat.myEntry.scorePrimary, (await Get(Power)).myEntry.scorePrimary);
        // He has done nothing that could earn points on these boards, so the server answers
        // without an error but stores no score.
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

    [Fact]
    public async Task Weak_stones_in_the_bag_take_nothing_from_the_strong_ones()
    {
        await _account.Server.MarkDeveloper(_account.Player.Identity.uid);
        await FindStones(ItemRarity.Common, -0.01f);
        // The number is far too high on purpose: what is stored is the most that he may have with
        // his stones.
        Assert.True((await Submit(Power, int.MaxValue)).updated);
        await FindStones(ItemRarity.Mythic, -0.11f);
        // The same number as before can bring an update if the limit has risen, so the strong
        // stones must count although the bag was already full of weak ones.
        Assert.True((await Submit(Power, int.MaxValue)).updated);

        async Task FindStones(ItemRarity rarity, float chargeTime)
        {
            // As many stones as can be worn, so that those of one rarity could fill the places by
            // themselves.
            for (int i = 0; i < StoneSettings.WornStones; i++)
            {
                StoneMutationResponse found = await _account.Ask<StoneMutationResponse>(
                    "stoneAdd",
                    new StoneAddRequest
                    {
                        itemId = StonePromotion.ItemIdOf(rarity),
                        rarity = (int)rarity,
                        subOptions =
                        [
                            new()
                            {
                                optionKey = "charge_time_percent",
                                statType = (int)StatType.ChargeTime,
                                modifierType = (int)ModifierType.Percent,
                                optionRarity = (int)rarity,
                                value = chargeTime,
                            },
                        ],
                    }
                );
                // An empty error means that the stone was added; otherwise the test would go on
                // with too few.
                Assert.Equal("", found.error);
            }
        }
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

    /// <summary>
    /// The second number matters to boards such as the challenge, whose score has two parts; the
    /// others leave it at 0.
    /// </summary>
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
