/*
 * Lets a second SQLite connection hold the accounts database while a first request comes in, and
 * checks that the failure is not kept for the next one.
 */
using Microsoft.Data.Sqlite;
using Server;
using Xunit;

public sealed class LoginDoorTests(Databases databases) : HostedServers(databases)
{
    [Fact]
    public async Task Who_comes_first_while_the_accounts_are_out_of_reach_may_ask_again()
    {
        await using GameServer server = await GameServer.Start(
            Settings(DatabaseFile, longestWait: TimeSpan.FromSeconds(1))
        );
        using var http = new HttpClient { BaseAddress = server.Address };
        using (var other = new SqliteConnection($"Data Source={DatabaseFile};Pooling=False"))
        {
            // BeginTransaction takes the write lock at once, so the server gives up after its
            // longest wait of one second.
            other.Open();
            using SqliteTransaction held = other.BeginTransaction();
            Assert.Equal(503, await Ask());
        }
        // The transaction has ended with the block above, so the same request now succeeds.
        Assert.Equal(200, await Ask());

        async Task<int> Ask()
        {
            using HttpResponseMessage answer = await http.GetAsync(
                "/login/title.ttf",
                TestContext.Current.CancellationToken
            );
            return (int)answer.StatusCode;
        }
    }
}
