using System.Data.Common;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Server;

/// <summary>The server alone, for games on this machine or behind a proxy that speaks https.</summary>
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
        string contact = "";
        string? file = null,
            database = null,
            from = null,
            marked = null,
            gate = null,
            reason = null,
            issuer = null,
            client = null,
            secondIssuer = null,
            secondClient = null;
        Uri? address = null;
        int port = 0;
        bool isForDevelopers = false;
        StoreMode store = default;
        var statuses = new List<(string Uid, string Status, TimeSpan? Lasts)>();
        var hosts = new List<string>(new ServerSettings().Hosts);
        for (int i = 0; i < args.Length; i++)
        {
            string? value = i + 1 < args.Length ? args[i + 1] : null;
            switch (args[i])
            {
                case "--developer":
                    isForDevelopers = true;
                    continue;
                case "--file" when value is not null:
                    file = value;
                    break;
                // What stands in the command line can be read by everybody on the machine.
                case "--postgres" when File.Exists(value):
                    database = (await File.ReadAllTextAsync(value)).Trim();
                    break;
                case "--from" when File.Exists(value):
                    from = value;
                    break;
                case "--port"
                    when int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out port)
                        && port <= ushort.MaxValue:
                    break;
                case "--store" when Enum.TryParse(value, ignoreCase: true, out store) && Enum.IsDefined(store):
                    break;
                case "--address" when Uri.TryCreate(value, UriKind.Absolute, out address):
                    break;
                case "--issuer" when value is not null:
                    issuer = value;
                    break;
                case "--client" when value is not null:
                    client = value;
                    break;
                case "--second-issuer" when value is not null:
                    secondIssuer = value;
                    break;
                case "--second-client" when value is not null:
                    secondClient = value;
                    break;
                case "--mark" when value is not null:
                    marked = value;
                    break;
                case "--ban" when value is not null:
                    statuses.Add((value, AccountStatusValues.Banned, null));
                    break;
                case "--suspend" when value is not null:
                    statuses.Add((value, AccountStatusValues.Suspended, TimeSpan.FromDays(7)));
                    break;
                case "--delete" when value is not null:
                    statuses.Add((value, AccountStatusValues.Deleted, null));
                    break;
                case "--pardon" when value is not null:
                    statuses.Add((value, AccountStatusValues.Normal, null));
                    break;
                case "--gate" when File.Exists(value):
                    gate = await File.ReadAllTextAsync(value);
                    break;
                case "--reason" when value is not null:
                    reason = value;
                    break;
                case "--contact" when value is not null:
                    contact = value;
                    break;
                case "--host" when value is not null:
                    hosts.Add(value);
                    break;
                default:
                    Console.Error.WriteLine(Usage);
                    return 2;
            }
            i++;
        }
        if (file is null == database is null || from is not null && database is null)
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }
        var ends = new TaskCompletionSource();
        using PosixSignalRegistration key = PosixSignalRegistration.Create(PosixSignal.SIGINT, End),
            system = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        var settings = new ServerSettings
        {
            File = file,
            Database = database,
            Port = port,
            Hosts = hosts,
            IsForDevelopers = isForDevelopers,
            Store = store,
            Contact = contact,
            Address = address,
            Login = LoginSettings.Of(issuer, client),
            SecondLogin = LoginSettings.Of(secondIssuer, secondClient),
        };
        GameServer started;
        try
        {
            if (database is not null)
                await Prepare(database, from, settings);
            started = await GameServer.Start(settings);
        }
        // Whoever starts it can mend this: a wrong password, a port that is taken, a disk that is full.
        catch (Exception problem)
            when (problem
                    is StoreUnavailableException
                        or DbException
                        or IOException
                        or UnauthorizedAccessException
                        or ArgumentException
                        or InvalidOperationException
            )
        {
            Console.Error.WriteLine($"The server can't start: {Tell(problem)}");
            return 1;
        }
        await using GameServer server = started;
        if (marked is not null)
            await server.MarkDeveloper(marked);
        foreach ((string uid, string status, TimeSpan? lasts) in statuses)
            await server.SetStatus(uid, status, DateTimeOffset.UtcNow + lasts, reason ?? "");
        if (gate is not null)
            await server.ReplaceStartupGate(gate);
        Console.WriteLine(server.Address);
        await ends.Task;
        return 0;

        // A second one ends it at once.
        void End(PosixSignalContext signal) => signal.Cancel = ends.TrySetResult();
    }

    /// <summary>Before any host has read the keys there.</summary>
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

    /// <summary>In one line, with the reason that lies deepest.</summary>
    static string Tell(Exception problem)
    {
        List<string> reasons = [];
        for (Exception? one = problem; one is not null; one = one.InnerException)
            reasons.Add(one.Message.ReplaceLineEndings(" "));
        return string.Join(" ", reasons.Distinct());
    }
}
