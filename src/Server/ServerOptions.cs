using System.Globalization;

namespace Server;

/// <summary>What stands in the server's command line. Its usage tells what each word means.</summary>
sealed class ServerOptions
{
    readonly List<(string Uid, string Status, TimeSpan? Lasts)> _statuses = [];
    readonly List<string> _hosts = [.. new ServerSettings().Hosts];
    string? _file,
        _from,
        _database,
        _marked,
        _gate,
        _issuer,
        _client,
        _secondIssuer,
        _secondClient;
    string _reason = "",
        _contact = "";
    Uri? _address;
    int _port;
    bool _isForDevelopers;
    StoreMode _store;

    /// <summary>The file whose accounts are brought into the database.</summary>
    public string? From => _from;

    /// <exception cref="IOException">A file that it names can't be read.</exception>
    public ServerSettings Settings =>
        new()
        {
            File = _file,
            // The password stands in a file, since everybody on the machine can read the command line.
            Database = _database is null ? null : File.ReadAllText(_database).Trim(),
            Port = _port,
            Hosts = _hosts,
            IsForDevelopers = _isForDevelopers,
            Store = _store,
            Contact = _contact,
            Address = _address,
            Login = LoginSettings.Of(_issuer, _client),
            SecondLogin = LoginSettings.Of(_secondIssuer, _secondClient),
        };

    /// <summary>Null when it can't be understood.</summary>
    public static ServerOptions? Read(string[] args)
    {
        var options = new ServerOptions();
        for (int i = 0; i < args.Length; i++)
        {
            string option = args[i];
            if (option == "--developer")
            {
                options._isForDevelopers = true;
                continue;
            }
            i++;
            if (i == args.Length || !options.Take(option, args[i]))
                return null;
        }
        bool hasOneStore = options._file is null != options._database is null;
        return hasOneStore && (options._from is null || options._database is not null) ? options : null;
    }

    /// <summary>Does what the command line asks of a running server.</summary>
    public async Task Apply(GameServer server)
    {
        if (_marked is not null)
            Tell(_marked, await server.MarkDeveloper(_marked));
        foreach ((string uid, string status, TimeSpan? lasts) in _statuses)
            Tell(uid, await server.SetStatus(uid, status, DateTimeOffset.UtcNow + lasts, _reason));
        if (_gate is not null)
            await server.ReplaceStartupGate(await File.ReadAllTextAsync(_gate));

        // Whoever has mistyped an account would believe that it is banned.
        static void Tell(string uid, bool isKnown)
        {
            if (!isKnown)
                Console.Error.WriteLine($"Nobody has come to the account {uid} yet.");
        }
    }

    /// <summary>False when there is no such option, or when it can't have that value.</summary>
    bool Take(string option, string value) =>
        option switch
        {
            "--file" => Keep(out _file, value),
            "--postgres" => File.Exists(value) && Keep(out _database, value),
            "--from" => File.Exists(value) && Keep(out _from, value),
            "--port" => int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out _port)
                && _port <= ushort.MaxValue,
            "--store" => Enum.TryParse(value, ignoreCase: true, out _store) && Enum.IsDefined(_store),
            "--address" => Uri.TryCreate(value, UriKind.Absolute, out _address),
            "--issuer" => Keep(out _issuer, value),
            "--client" => Keep(out _client, value),
            "--second-issuer" => Keep(out _secondIssuer, value),
            "--second-client" => Keep(out _secondClient, value),
            "--mark" => Keep(out _marked, value),
            "--ban" => Judge(value, AccountStatusValues.Banned),
            "--suspend" => Judge(value, AccountStatusValues.Suspended, TimeSpan.FromDays(7)),
            "--delete" => Judge(value, AccountStatusValues.Deleted),
            "--pardon" => Judge(value, AccountStatusValues.Normal),
            "--gate" => File.Exists(value) && Keep(out _gate, value),
            "--reason" => Keep(out _reason, value),
            "--contact" => Keep(out _contact, value),
            "--host" => AddHost(value),
            _ => false,
        };

    static bool Keep(out string kept, string value)
    {
        kept = value;
        return true;
    }

    bool Judge(string uid, string status, TimeSpan? lasts = null)
    {
        _statuses.Add((uid, status, lasts));
        return true;
    }

    bool AddHost(string name)
    {
        _hosts.Add(name);
        return true;
    }
}
