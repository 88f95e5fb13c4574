using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class BoardTests
{
    [Fact]
    public async Task The_best_come_first_and_of_two_equal_ones_the_earlier()
    {
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await HostedServers.InMemory(
            new()
            {
                Clock = clock,
                Content = OneAccount.Content,
                Functions = [typeof(GameServer).Assembly, typeof(BoardTests).Assembly],
            }
        );
        TestPlayer[] players =
        [
            .. await Task.WhenAll(Enumerable.Range(1, 5).Select(number => TestPlayer.SignIn(server, number))),
        ];
        await Put(0, 10, -300);
        await Put(1, 10, -200);
        clock.Advance(TimeSpan.FromSeconds(1));
        await Put(2, 10, -200);
        await Put(3, 7, 0);
        Assert.Equal("1 2 0 3", await List(1, 10));
        Assert.Equal("2 0", await List(2, 2));
        // A new name is no new score, and a worse one counts as well.
        clock.Advance(TimeSpan.FromSeconds(1));
        await Put(1, 10, -200, "renamed");
        Assert.Equal("renamed 2 0 3", await List(1, 10));
        Assert.Equal(5, await Put(4, 1, 0));
        Assert.Equal(3, await Put(3, 10, -250));
        Assert.Equal(4, await Put(1, 5, 0));
        Assert.Equal(1, await Put(0, long.MaxValue, 0));
        Assert.Equal("", await List(1, 9, board: "other"));

        async Task<int> Put(int player, long first, long second, string? name = null) =>
            (await Ask(players[player], "testPutOnBoard", "raid", first, second, name ?? $"{player}")).place;

        async Task<string> List(int from, int count, string board = "raid") =>
            (await Ask(players[0], "testListBoard", board, from, count)).names;
    }

    static Task<TestBoardResponse> Ask(
        TestPlayer player,
        string function,
        string board,
        long first,
        long second,
        string name = ""
    ) =>
        player.Ask<TestBoardResponse>(
            function,
            new TestBoardRequest
            {
                board = board,
                first = first,
                second = second,
                name = name,
            }
        );
}

static class TestBoard
{
    [Function("testPutOnBoard")]
    static TestBoardResponse Put(Account account, TestBoardRequest asked)
    {
        Board board = account.Board(asked.board);
        return new() { place = board.PlaceOf(board.Put(asked.first, asked.second, asked.name)) };
    }

    [Function("testListBoard")]
    static TestBoardResponse List(Account account, TestBoardRequest asked) =>
        new()
        {
            names = string.Join(
                ' ',
                account.Board(asked.board).List((int)asked.first, (int)asked.second).Select(score => score.Text)
            ),
        };
}

public sealed class TestBoardRequest
{
    public string board = "",
        name = "";
    public long first,
        second;
}

public sealed class TestBoardResponse
{
    public string names = "";
    public int place;
}
