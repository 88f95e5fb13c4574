/*
 * Moves the accounts of a SQLite file to PostgreSQL with the program's --from option and checks
 * that the player finds everything again. A server in the test's own process fills the file first.
 * Then the program runs three times on one fresh database: without --from, with it, and with it
 * once more. The order matters, because the move needs a database without accounts and the last
 * run must meet one that has them.
 */
using Server;
using Xunit;

/// <summary>As docs/postgresql.md says: with the server's own program, in processes of their own.</summary>
public sealed class MovedAccountsTests : IDisposable
{
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public async Task Accounts_of_a_file_go_on_in_a_database_for_several_hosts()
    {
        Assert.SkipWhen(OwnPostgres.Programs is null, "PostgreSQL is not installed.");
        string file = _folder["accounts.db"],
            connectionFile = _folder["connection"];
        using var postgres = new OwnPostgres(waitsForDisk: false);
        await File.WriteAllTextAsync(connectionFile, postgres.Connection, TestContext.Current.CancellationToken);
        string uid;
        // A key may be longer than an index takes, and end in a letter that PostgreSQL doesn't take.
        string key = new string('k', 900) + new string('é', 99) + "\0";
        // The server is disposed of at the end of this block, before the program reads the same
        // file.
        await using (GameServer before = await GameServer.Start(new() { File = file, Content = OneAccount.Content }))
        {
            TestPlayer player = await SignIn(before.Address);
            uid = (await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).uid;
            await player.Ask<MailClaimResponse>(
                "gameMailClaimMail",
                new MailClaimRequest { mailId = "welcome", idempotencyKey = key }
            );
        }
        (Uri? empty, string said) = await ServerProgramTests.Run(["--postgres", connectionFile]);
        // An empty database is announced but doesn't prevent the start. This run must leave no
        // accounts behind, or the move after it would be refused like the last run.
        Assert.True(empty is not null && said.Contains("This database is empty", StringComparison.Ordinal), said);
        (Uri? moved, said) = await ServerProgramTests.Run(
            ["--postgres", connectionFile, "--from", file],
            async address =>
            {
                TestPlayer player = await SignIn(address);
                BootstrapUserResponse known = await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
                // The same uid, and not created just now: signing in has found the moved account
                // instead of making another.
                Assert.Equal((uid, false), (known.uid, known.created));
                Assert.Equal(
                    400,
                    (await player.Ask<WalletBalancesResponse>("walletGetBalances"))
                        .entries.Single(static entry => entry.currency == "StarGem")
                        .amount
                );
                // The mail was claimed with this key before the move. Only if the stored answers
                // have moved too, with the key intact to its last character, is this a repetition.
                Assert.True(
                    (
                        await player.Ask<MailClaimResponse>(
                            "gameMailClaimMail",
                            new MailClaimRequest { mailId = "welcome", idempotencyKey = key }
                        )
                    ).idempotent
                );
            }
        );
        Assert.True(moved is not null && said.Length == 0, said);
        // What was played in the database since then would be lost.
        (Uri? twice, said) = await ServerProgramTests.Run(["--postgres", connectionFile, "--from", file]);
        // No address means that the program did not start serving.
        Assert.True(twice is null && said.Contains("has accounts already", StringComparison.Ordinal), said);
    }

    static async Task<TestPlayer> SignIn(Uri address) =>
        await TestPlayer.SignIn(new HttpClient { BaseAddress = address });
}
