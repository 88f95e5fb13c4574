using System.Data.Common;
using System.Runtime.InteropServices;

namespace Server;

/// <summary>
/// Runs the server as a program of its own, for games on this machine or behind a proxy that handles https.
/// </summary>
static class ServerProgram
{
    const string Usage = """
        --file FILE      the accounts' database; another server may use it at the same time
        --postgres FILE  in its place a PostgreSQL database for several hosts; the file says how to reach it
        --from FILE      first brings the accounts of that file into the PostgreSQL database, which must have none
        --port N         on this machine; left out, a free one
        --host NAME      a further name under which it may be asked
        --address URL    where browsers find it, when a proxy stands before it
        --issuer URL     players sign in there, and not on this server's own page
        --client ID      what the game is called there
        --second-issuer URL, --second-client ID  another one beside it
        --mark UID       that account may join the developers' channel, from now on
        --developer      every account may join it
        --store trial    what costs money can be tried out, and nobody pays; left out, nothing is sold
        --ban UID        that account may not play, from now on
        --suspend UID    nor may this one, for a week
        --delete UID     this one is gone
        --pardon UID     this one may play again
        --reason TEXT    why, for these players to read
        --contact TEXT   where they can ask about it, as they read it
        --gate FILE      what games are told at their start, from now on, as content/accounts/startup-gate-prod.json
        """;

    static async Task<int> Main(string[] args)
    {
        if (ServerOptions.Read(args) is not { } asked)
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }
        var ends = new TaskCompletionSource();
        using PosixSignalRegistration key = PosixSignalRegistration.Create(PosixSignal.SIGINT, End),
            system = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        GameServer started;
        try
        {
            started = await Start(asked);
        }
        // The person who starts the server can fix these problems: a wrong password, a port in use, a full disk, or a
        // notice that games can't read.
        catch (Exception problem)
            when (problem
                    is StoreUnavailableException
                        or DbException
                        or IOException
                        or UnauthorizedAccessException
                        or FormatException
                        or ArgumentException
                        or InvalidOperationException
            )
        {
            Console.Error.WriteLine($"The server can't start: {Tell(problem)}");
            return 1;
        }
        await using GameServer server = started;
        Console.WriteLine(server.Address);
        await ends.Task;
        return 0;

        // A second signal ends the server at once.
        void End(PosixSignalContext signal) => signal.Cancel = ends.TrySetResult();
    }

    static async Task<GameServer> Start(ServerOptions asked)
    {
        ServerSettings settings = asked.ReadSettings();
        if (settings.Database is { } database)
            await Prepare(database, asked.From, settings);
        GameServer server = await GameServer.Start(settings);
        try
        {
            await asked.Apply(server);
            return server;
        }
        catch
        {
            await server.DisposeAsync();
            throw;
        }
    }

    /// <summary>
    /// Moves accounts into the PostgreSQL database if asked to, and checks that an earlier move was completed. This
    /// comes first because the server's own keys are moved with the accounts.
    /// </summary>
    static async Task Prepare(string database, string? from, ServerSettings settings)
    {
        using var accounts = new PostgresStore(database, settings.LongestWait);
        if (from is not null)
            await MovedAccounts.Bring(from, accounts, settings.Warn);
        else if (await MovedAccounts.IsUnfinished(accounts))
            throw new InvalidOperationException("Not all accounts were brought here. Start it with --from once more.");
        else if (await MovedAccounts.IsEmpty(accounts))
            Console.Error.WriteLine(
                "This database is empty: everybody begins anew. Accounts of a file come here with --from."
            );
    }

    /// <summary>The messages of an exception and all its causes in one line, the root cause last.</summary>
    static string Tell(Exception problem)
    {
        List<string> reasons = [];
        for (Exception? one = problem; one is not null; one = one.InnerException)
            reasons.Add(one.Message.ReplaceLineEndings(" "));
        // Some exceptions only repeat the message of their cause.
        return string.Join(" ", reasons.Distinct());
    }
}
