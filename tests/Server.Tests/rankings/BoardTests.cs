/*
 * Tests the order of a ranking board and the way in which made-up travellers give up places to
 * players. The tests reach the board through functions of their own, declared in TestBoard, which
 * an in-memory server finds because Start hands it this assembly too. Put stores a score for a
 * named player and List reads a stretch of the board, both after signing that player in. The clock
 * is shared with the server, and a test moves it to make one score later than another.
 */
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class BoardTests
{
    /// <summary>
    /// It moves when a test tells it to, so two scores without an Advance between them have the
    /// same time.
    /// </summary>
    readonly FakeTimeProvider _clock = new(OneAccount.Begin);

    /// <summary>Each name is a player of his own.</summary>
    readonly List<string> _players = ["who reads the board"];

    [Fact]
    public async Task The_best_come_first_and_of_two_equal_ones_the_earlier()
    {
        await using GameServer server = await Start();
        // The first number decides before the second, and higher is better in both: -200 beats
        // -300, and Dan comes last with his 7 despite his 0.
        await Put(server, "Ann", 10, -300);
        await Put(server, "Bea", 10, -200);
        _clock.Advance(TimeSpan.FromSeconds(1));
        // Cleo's score equals Bea's but is a second younger, so she comes after her.
        await Put(server, "Cleo", 10, -200);
        await Put(server, "Dan", 7, 0);
        Assert.Equal("Bea Cleo Ann Dan", await List(server, from: 1, count: 10));
        // Ranks are counted from 1, so this reads ranks 2 and 3.
        Assert.Equal("Cleo Ann", await List(server, from: 2, count: 2));
        Assert.Equal("", await List(server, from: 1, count: 9, board: "other"));
        // A new name is no new score.
        _clock.Advance(TimeSpan.FromSeconds(1));
        // If the new name also renewed the time of her score, Bea would fall behind Cleo.
        await Put(server, "Bea", 10, -200, newName: "renamed");
        Assert.Equal("renamed Cleo Ann Dan", await List(server, from: 1, count: 10));
    }

    [Fact]
    public async Task The_last_score_of_a_player_counts_even_if_it_is_worse()
    {
        await using GameServer server = await Start();
        Assert.Equal(1, await Put(server, "Ann", 10, -300));
        Assert.Equal(1, await Put(server, "Bea", 10, -200));
        Assert.Equal(2, await Put(server, "Cleo", 10, -250));
        Assert.Equal(4, await Put(server, "Dan", 1, 0));
        // Her 10 is replaced by 5, which leaves Cleo and Ann above her and Dan with his 1 below.
        Assert.Equal(3, await Put(server, "Bea", 5, 0));
        Assert.Equal(1, await Put(server, "Ann", long.MaxValue, 0));
        Assert.Equal("Ann Cleo Bea Dan", await List(server, from: 1, count: 10));
    }

    /// <summary>Whatever their number is, those who make room aren't neighbours.</summary>
    [Theory]
    [InlineData(120, "38 60 109")]
    [InlineData(122, "36 60 109")]
    public async Task Travellers_make_room_all_over_the_board(int travellers, string gone)
    {
        await using GameServer server = await Start();
        // With 1000 points the three stand above the travellers, whose points are their numbers
        // from 0 up. Three travellers have to go for them.
        foreach (string player in new[] { "Ann", "Bea", "Cleo" })
            await Put(server, player, 1000, 0);
        TestBoardResponse told = await (await SignIn(server, "Ann")).Ask<TestBoardResponse>(
            "testListTravellers",
            new TestRanks { board = "raid", count = travellers }
        );
        // Of the numbers from 0 up, those that are missing from the answer remain. The accounts of
        // the three players are in the answer too, but do no harm, as they are merely taken away.
        Assert.Equal(
            gone,
            string.Join(
                ' ',
                Enumerable.Range(0, travellers).Select(number => $"{number}").Except(told.names.Split(' '))
            )
        );
    }

    /// <summary>
    /// The first assembly holds the server's functions, the second those of TestBoard; without it
    /// the calls that begin with "test" would find nothing.
    /// </summary>
    Task<GameServer> Start() =>
        HostedServers.InMemory(
            new()
            {
                Clock = _clock,
                Content = OneAccount.Content,
                Functions = [typeof(GameServer).Assembly, typeof(BoardTests).Assembly],
            }
        );

    /// <returns>The player's place with that score.</returns>
    async Task<int> Put(GameServer server, string player, long first, long second, string? newName = null) =>
        (
            await (await SignIn(server, player)).Ask<TestBoardResponse>(
                "testPutOnBoard",
                new TestScore
                {
                    board = "raid",
                    first = first,
                    second = second,
                    name = newName ?? player,
                }
            )
        ).place;

    async Task<string> List(GameServer server, int from, int count, string board = "raid") =>
        (
            await (await SignIn(server, _players[0])).Ask<TestBoardResponse>(
                "testListBoard",
                new TestRanks
                {
                    board = board,
                    from = from,
                    count = count,
                }
            )
        ).names;

    Task<TestPlayer> SignIn(GameServer server, string player)
    {
        // A name is added once, so a player who signs in again keeps the same number and with it
        // the same account.
        if (!_players.Contains(player))
            _players.Add(player);
        return TestPlayer.SignIn(server, number: _players.IndexOf(player));
    }
}

static class TestBoard
{
    [Function("testPutOnBoard")]
    static TestBoardResponse Put(Account account, TestScore asked)
    {
        Board board = account.Board(asked.board);
        // The place is looked up after the score was stored, so it already takes the new score
        // into account.
        return new() { place = board.PlaceOf(board.Put(asked.first, asked.second, asked.name)) };
    }

    [Function("testListBoard")]
    static TestBoardResponse List(Account account, TestRanks asked) =>
        new()
        {
            names = string.Join(
                ' ',
                account.Board(asked.board).List(asked.from, asked.count).Select(score => score.Text)
            ),
        };

    [Function("testListTravellers")]
    static TestBoardResponse ListTravellers(Account account, TestRanks asked)
    {
        // A traveller's number is his account and his points at once, so the answer can tell who
        // is left.
        Score[] travellers =
        [
            .. Enumerable.Range(0, asked.count).Select(number => new Score($"{number}", number, 0, AtMs: 0, "")),
        ];
        // Places joins the players of the board with the travellers. It is asked for as many ranks
        // as there were travellers: of 120, three belong to players and 117 to those who stay.
        return new()
        {
            names = string.Join(
                ' ',
                new Places(account.Board(asked.board), travellers).List(1, asked.count).Select(score => score.Account)
            ),
        };
    }
}

public sealed class TestScore
{
    public string board = "",
        name = "";
    public long first,
        second;
}

/// <summary>
/// A list of travellers reads no "from", as it begins at rank 1.
/// </summary>
public sealed class TestRanks
{
    public string board = "";
    public int from,
        count;
}

/// <summary>
/// One answer serves the three functions: storing a score fills the place, and the lists fill the
/// names, separated by spaces.
/// </summary>
public sealed class TestBoardResponse
{
    public string names = "";
    public int place;
}
