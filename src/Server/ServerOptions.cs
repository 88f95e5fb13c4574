using System.Globalization;

namespace Server;

/// <summary>
/// What the command line asks of the server. <see cref="ServerProgram"/> tells what each option means.
/// </summary>
sealed class ServerOptions
{
    const string ForDevelopers = "--developer";

    /// <summary>The options in their order, each with its value.</summary>
    readonly List<(string Name, string Value)> _given = [];

    /// <summary>The file whose accounts are copied into the PostgreSQL database; null for none.</summary>
    public string? From => Find("--from");

    /// <summary>Null if the command line can't be understood.</summary>
    public static ServerOptions? Read(string[] args)
    {
        var options = new ServerOptions();
        for (int i = 0; i < args.Length; i++)
        {
            string name = args[i];
            if (name == ForDevelopers)
            {
                options._given.Add((name, ""));
                continue;
            }
            i++;
            if (i == args.Length || !Accepts(name, args[i]))
                return null;
            options._given.Add((name, args[i]));
        }
        bool hasFile = options.Find("--file") is not null,
            hasPostgres = options.Find("--postgres") is not null;
        return hasFile != hasPostgres && (options.From is null || hasPostgres) ? options : null;
    }

    /// <exception cref="IOException">The file with the connection string can't be read.</exception>
    public ServerSettings ReadSettings() =>
        new()
        {
            File = Find("--file"),
            // The connection string has a password, and everybody on the machine can read the command line.
            Database = Find("--postgres") is { } file ? File.ReadAllText(file).Trim() : null,
            Port = ushort.Parse(Find("--port") ?? "0", CultureInfo.InvariantCulture),
            Hosts =
            [
                .. new ServerSettings().Hosts,
                .. _given.Where(one => one.Name == "--host").Select(one => one.Value),
            ],
            IsForDevelopers = Find(ForDevelopers) is not null,
            Store = Enum.Parse<StoreMode>(Find("--store") ?? $"{StoreMode.Closed}", ignoreCase: true),
            Contact = Find("--contact") ?? "",
            Address = Find("--address") is { } address ? new(address) : null,
            Login = LoginSettings.Of(Find("--issuer"), Find("--client")),
            SecondLogin = LoginSettings.Of(Find("--second-issuer"), Find("--second-client")),
        };

    /// <summary>Carries out the options that change accounts or the notice for games.</summary>
    public async Task Apply(GameServer server)
    {
        string reason = Find("--reason") ?? "";
        foreach ((string name, string value) in _given)
        {
            bool isKnown = name switch
            {
                "--mark" => await server.MarkDeveloper(value),
                "--ban" => await server.SetStatus(value, AccountStatusValues.Banned, reason: reason),
                "--suspend" => await server.SetStatus(
                    value,
                    AccountStatusValues.Suspended,
                    DateTimeOffset.UtcNow.AddDays(7),
                    reason
                ),
                "--delete" => await server.SetStatus(value, AccountStatusValues.Deleted, reason: reason),
                "--pardon" => await server.SetStatus(value, AccountStatusValues.Normal, reason: reason),
                _ => true,
            };
            // Otherwise a mistyped account would seem to be banned.
            if (!isKnown)
                Console.Error.WriteLine($"Nobody has signed in to the account {value} yet.");
        }
        if (Find("--gate") is { } gate)
            await server.ReplaceStartupGate(await File.ReadAllTextAsync(gate));
    }

    /// <summary>Whether there is such an option and it can have this value.</summary>
    static bool Accepts(string name, string value) =>
        name switch
        {
            "--postgres" or "--from" or "--gate" => File.Exists(value),
            "--port" => ushort.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out _),
            "--store" => Enum.TryParse(value, ignoreCase: true, out StoreMode store) && Enum.IsDefined(store),
            "--address" => Uri.TryCreate(value, UriKind.Absolute, out _),
            "--file" or "--host" or "--contact" => true,
            "--issuer" or "--client" or "--second-issuer" or "--second-client" => true,
            "--mark" or "--ban" or "--suspend" or "--delete" or "--pardon" or "--reason" => true,
            _ => false,
        };

    /// <summary>
    /// The value of an option; null if it wasn't given. If it was given more than once, the last one counts.
    /// </summary>
    string? Find(string name) => _given.FindLast(one => one.Name == name).Value;
}
