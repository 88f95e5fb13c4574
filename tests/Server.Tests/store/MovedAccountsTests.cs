using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Server;
using Xunit;

/// <summary>As docs/postgresql.md says: with the server's own program, in processes of their own.</summary>
public sealed class MovedAccountsTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("moved-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task Accounts_of_a_file_go_on_in_a_database_for_several_hosts()
    {
        Assert.SkipWhen(OwnPostgres.Programs is null, "PostgreSQL is not installed.");
        string file = Path.Combine(_folder, "accounts.db"),
            connectionFile = Path.Combine(_folder, "connection");
        using var postgres = new OwnPostgres(waitsForDisk: false);
        await File.WriteAllTextAsync(connectionFile, postgres.Connection, TestContext.Current.CancellationToken);
        string uid;
        // Whoever had a key longer than an index takes, or a letter that is none, is brought along too.
        string key = new string('k', 900) + new string('é', 99) + "\0";
        await using (GameServer before = await GameServer.Start(new() { File = file, Content = OneAccount.Content }))
        {
            TestPlayer player = await SignIn(before.Address);
            uid = (await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).uid;
            await player.Ask<MailClaimResponse>(
                "gameMailClaimMail",
                new MailClaimRequest { mailId = "welcome", idempotencyKey = key }
            );
        }
        (Uri? none, string said) = await Run(["--postgres", connectionFile]);
        Assert.True(none is not null && said.Contains("This database is empty", StringComparison.Ordinal), said);
        (Uri? moved, said) = await Run(["--postgres", connectionFile, "--from", file], async address =>
        {
            TestPlayer player = await SignIn(address);
            BootstrapUserResponse known = await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
            Assert.Equal((uid, false), (known.uid, known.created));
            Assert.Equal(
                400,
                (await player.Ask<WalletBalancesResponse>("walletGetBalances"))
                    .entries.Single(static entry => entry.currency == "StarGem")
                    .amount
            );
            Assert.True(
                (
                    await player.Ask<MailClaimResponse>(
                        "gameMailClaimMail",
                        new MailClaimRequest { mailId = "welcome", idempotencyKey = key }
                    )
                ).idempotent
            );
        });
        Assert.True(moved is not null && said.Length == 0, said);
        // What was played there since then would be lost.
        (Uri? twice, said) = await Run(["--postgres", connectionFile, "--from", file]);
        Assert.True(twice is null && said.Contains("has accounts already", StringComparison.Ordinal), said);
    }

    [Fact]
    public async Task Who_cannot_reach_his_database_reads_why_in_one_line()
    {
        Assert.SkipWhen(OwnPostgres.Programs is null, "PostgreSQL is not installed.");
        using var postgres = new OwnPostgres(waitsForDisk: false);
        using var free = new TcpListener(IPAddress.Loopback, 0);
        free.Start();
        int port = ((IPEndPoint)free.LocalEndpoint).Port;
        free.Stop();
        string password = postgres.Connection.Split("Password=")[1].Split(';')[0];
        foreach (
            (string connection, string reason) in new[]
            {
                (
                    postgres.Connection.Replace(password, "wrong", StringComparison.Ordinal),
                    "password authentication failed"
                ),
                (
                    $"Host=127.0.0.1;Port={port};Username=game;Password=x;Database=postgres",
                    port.ToString(CultureInfo.InvariantCulture)
                ),
                (
                    postgres.Connection.Replace("Database=postgres", "Database=none", StringComparison.Ordinal),
                    "\"none\" does not exist"
                ),
                ("nonsense", "initialization string"),
            }
        )
        {
            string connectionFile = Path.Combine(_folder, "connection");
            await File.WriteAllTextAsync(connectionFile, connection, TestContext.Current.CancellationToken);
            (Uri? address, string said) = await Run(["--postgres", connectionFile]);
            Assert.True(
                address is null
                    && said.Contains(reason, StringComparison.OrdinalIgnoreCase)
                    && said.Trim().Split('\n').Length == 1,
                said
            );
        }
    }

    static async Task<TestPlayer> SignIn(Uri address) =>
        await TestPlayer.SignIn(new HttpClient { BaseAddress = address });

    /// <returns>Null for one that did not start, and what it said about that.</returns>
    static async Task<(Uri? Address, string Said)> Run(string[] arguments, Func<Uri, Task>? play = null)
    {
        CancellationToken ct = TestContext.Current.CancellationToken;
        string program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Server.exe" : "Server");
        using Process process = Process.Start(
            new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true }
        ) ?? throw new InvalidOperationException("It could not be started.");
        Task<string> said = process.StandardError.ReadToEndAsync(ct);
        Uri? address = await process.StandardOutput.ReadLineAsync(ct) is { } line ? new(line) : null;
        try
        {
            if (address is not null && play is not null)
                await play(address);
        }
        finally
        {
            if (!process.HasExited)
                process.Kill();
        }
        await process.WaitForExitAsync(ct);
        return (address, await said);
    }
}
