using System.Diagnostics;
using System.Globalization;
using Server;
using Xunit;

/// <summary>The server's own program, in a process of its own, as those who run it start it.</summary>
public sealed class ServerProgramTests : IDisposable
{
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public async Task Who_cannot_reach_his_database_reads_why_in_one_line()
    {
        Assert.SkipWhen(OwnPostgres.Programs is null, "PostgreSQL is not installed.");
        using var postgres = new OwnPostgres(waitsForDisk: false);
        int port = OwnPostgres.FreePort();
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
            string connectionFile = _folder["connection"];
            await File.WriteAllTextAsync(connectionFile, connection, TestContext.Current.CancellationToken);
            await Refuses(reason, "--postgres", connectionFile);
        }
    }

    [Fact]
    public async Task Who_gives_it_a_document_that_no_game_could_read_is_told_so_in_one_line()
    {
        string gate = _folder["gate.json"];
        await File.WriteAllTextAsync(gate, """{"maintenance":"yes"}""", TestContext.Current.CancellationToken);
        await Refuses("StartupGateDto can't be read", "--file", _folder["accounts.db"], "--gate", gate);
    }

    [Theory]
    [InlineData("--postgres")]
    [InlineData("--file", "accounts.db", "--gate")]
    public async Task Who_names_a_file_that_cannot_be_read_is_told_so_in_one_line(params string[] arguments)
    {
        string held = _folder["held"];
        using FileStream other = File.Open(held, FileMode.Create, FileAccess.Write, FileShare.None);
        await Refuses(
            held,
            [.. arguments.Select(argument => argument.StartsWith('-') ? argument : _folder[argument]), held]
        );
    }

    [Fact]
    public async Task Who_bans_an_account_that_nobody_has_is_told_so()
    {
        (Uri? address, string said) = await Run(["--file", _folder["accounts.db"], "--ban", "mistyped"]);
        Assert.NotNull(address);
        Assert.Contains("mistyped", said, StringComparison.Ordinal);
    }

    static async Task Refuses(string reason, params string[] arguments)
    {
        (Uri? address, string said) = await Run(arguments);
        Assert.True(
            address is null
                && said.Contains(reason, StringComparison.OrdinalIgnoreCase)
                && said.Trim().Split('\n').Length == 1,
            said
        );
    }

    /// <returns>Null for one that did not start, and what it said about that.</returns>
    internal static async Task<(Uri? Address, string Said)> Run(string[] arguments, Func<Uri, Task>? play = null)
    {
        CancellationToken ct = TestContext.Current.CancellationToken;
        string program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Server.exe" : "Server");
        using Process process = Process.Start(
            new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true }
        ) ?? throw new InvalidOperationException("It could not be started.");
        Task<string> said = process.StandardError.ReadToEndAsync(ct);
        Uri? address = null;
        try
        {
            if (await process.StandardOutput.ReadLineAsync(ct) is { } line)
                address = new(line);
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
