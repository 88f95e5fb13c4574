using System.Diagnostics;
using Server;

/// <summary>A server in a process of its own, which can be killed.</summary>
sealed class Host : IDisposable
{
    /// <summary>
    /// The environment variable with the connection to the database. As an argument, everybody on the machine could
    /// read it.
    /// </summary>
    const string Database = "SOAK_DATABASE";

    readonly Process _process;

    Host(Process process, Uri address) => (_process, Address) = (process, address);

    public Uri Address { get; }
    public int Id => _process.Id;

    /// <param name="postgres">The database that keeps the accounts; without one they are in the file.</param>
    /// <param name="core">
    /// The only processor core that the server may use, as on a small machine; without it all of them.
    /// </param>
    public static async Task<Host> Start(string file, OwnPostgres? postgres, int? core = null)
    {
        string[] command =
        [
            .. core is null ? (string[])[] : ["taskset", "-c", $"{core}"],
            Environment.ProcessPath ?? "Soak",
            "--serve",
            file,
        ];
        Process process = Process.Start(
            new ProcessStartInfo(command[0], command[1..])
            {
                RedirectStandardOutput = true,
                Environment = { [Database] = postgres?.Connection },
            }
        ) ?? throw new InvalidOperationException("The server could not be started.");
        return new(
            process,
            new Uri(
                await process.StandardOutput.ReadLineAsync()
                    ?? throw new InvalidOperationException("The server did not start.")
            )
        );
    }

    [Trial("--serve", "is the server that others of these kill, freeze or load")]
    public static async Task<int> ServeUntilKilled(string file)
    {
        string? database = Environment.GetEnvironmentVariable(Database);
        await using GameServer server = await GameServer.Start(
            new()
            {
                File = file,
                Database = database,
                // On a busy machine the database answers late, and no trial gives up meanwhile.
                LongestWait = TimeSpan.FromSeconds(30),
                Functions = [typeof(GameServer).Assembly, typeof(Host).Assembly],
                // A database that is killed on purpose is no news.
                Warn = database is null ? new ServerSettings().Warn : static (_, _) => { },
            }
        );
        Console.WriteLine(server.Address);
        await Task.Delay(Timeout.Infinite);
        return 0;
    }

    public void Kill()
    {
        _process.Kill();
        _process.WaitForExit();
    }

    public void Dispose()
    {
        if (!_process.HasExited)
            Kill();
        _process.Dispose();
    }
}
