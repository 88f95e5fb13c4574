using System.Globalization;

namespace Server;

/// <summary>What stands in the server's command line. Its usage tells what each word means.</summary>
sealed class ServerOptions
{
    readonly List<(string Uid, string Status, TimeSpan? Lasts)> _statuses = [];
    readonly List<string> _hosts = [.. new ServerSettings().Hosts];
    string? _file,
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

    /// <summary>Null when it can't be understood.</summary>
    public static async Task<ServerOptions?> Read(string[] args)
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
            if (i == args.Length || !await options.Take(option, args[i]))
                return null;
        }
        bool hasOneStore = options._file is null != options._database is null;
        return hasOneStore && (options.From is null || options._database is not null) ? options : null;
    }

    /// <summary>The file whose accounts are brought into the database.</summary>
    public string? From { get; private set; }

    public ServerSettings Settings =>
        new()
        {
            File = _file,
            Database = _database,
            Port = _port,
            Hosts = _hosts,
            IsForDevelopers = _isForDevelopers,
            Store = _store,
            Contact = _contact,
            Address = _address,
            Login = LoginSettings.Of(_issuer, _client),
            SecondLogin = LoginSettings.Of(_secondIssuer, _secondClient),
        };

    /// <summary>Does what the command line asks of a running server.</summary>
    public async Task Apply(GameServer server)
    {
        if (_marked is not null)
            await server.MarkDeveloper(_marked);
        foreach ((string uid, string status, TimeSpan? lasts) in _statuses)
            await server.SetStatus(uid, status, DateTimeOffset.UtcNow + lasts, _reason);
        if (_gate is not null)
            await server.ReplaceStartupGate(_gate);
    }

    /// <summary>False when there is no such option, or when it can't have that value.</summary>
    async Task<bool> Take(string option, string value)
    {
        switch (option)
        {
            case "--file":
                _file = value;
                return true;
            // The password stands in a file, since everybody on the machine can read the command line.
            case "--postgres" when File.Exists(value):
                _database = (await File.ReadAllTextAsync(value)).Trim();
                return true;
            case "--from" when File.Exists(value):
                From = value;
                return true;
            case "--port":
                return int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out _port)
                    && _port <= ushort.MaxValue;
            case "--store":
                return Enum.TryParse(value, ignoreCase: true, out _store) && Enum.IsDefined(_store);
            case "--address":
                return Uri.TryCreate(value, UriKind.Absolute, out _address);
            case "--issuer":
                _issuer = value;
                return true;
            case "--client":
                _client = value;
                return true;
            case "--second-issuer":
                _secondIssuer = value;
                return true;
            case "--second-client":
                _secondClient = value;
                return true;
            case "--mark":
                _marked = value;
                return true;
            case "--ban":
                _statuses.Add((value, AccountStatusValues.Banned, null));
                return true;
            case "--suspend":
                _statuses.Add((value, AccountStatusValues.Suspended, TimeSpan.FromDays(7)));
                return true;
            case "--delete":
                _statuses.Add((value, AccountStatusValues.Deleted, null));
                return true;
            case "--pardon":
                _statuses.Add((value, AccountStatusValues.Normal, null));
                return true;
            case "--gate" when File.Exists(value):
                _gate = await File.ReadAllTextAsync(value);
                return true;
            case "--reason":
                _reason = value;
                return true;
            case "--contact":
                _contact = value;
                return true;
            case "--host":
                _hosts.Add(value);
                return true;
            default:
                return false;
        }
    }
}
