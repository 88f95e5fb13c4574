using System.Diagnostics;
using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Games in processes of their own, which are killed at random moments. Each goes on with what the last one has left in
/// its folder, and prints how far it has come on the disk, so that the trial knows what must be found there.
/// </summary>
static class KilledGames
{
    /// <summary>How many play side by side, to save time.</summary>
    public const int Players = 4;

    /// <summary>How many changes a player makes between two kills, on average.</summary>
    public const int ChangesEach = 40;

    /// <summary>The exit codes of a killed process.</summary>
    const int KilledBySignal = 128 + 9,
        KilledOnWindows = -1;

    /// <summary>Starts a game that saves without pause, and kills it after a moment.</summary>
    /// <param name="command">
    /// Starts a game that prints the number of each finished save, and how many milliseconds it took.
    /// </param>
    /// <returns>The number of the last finished save, and how many there were.</returns>
    public static (int Last, int Written) SaveOnce(
        string command,
        string folder,
        Random chance,
        List<double> saveMilliseconds
    )
    {
        using Process saving = Begin(command, folder);
        int last = 0,
            written = 0;
        // Mostly the game dies while it saves, sometimes while it still loads.
        if (chance.Next(8) > 0)
            Read(saving.StandardOutput.ReadLine());
        Thread.Sleep(chance.Next(0, 300));
        saving.Kill();
        while (saving.StandardOutput.ReadLine() is { } line)
            Read(line);
        saving.WaitForExit();
        return (last, written);

        void Read(string? line)
        {
            // The last line may have been cut off in the middle.
            if (line?.Split(' ') is not [string number, string milliseconds] || !int.TryParse(number, out int save))
                return;
            last = Math.Max(last, save);
            written++;
            // The first saves are slow because their code is still being compiled.
            if (written > 3 && double.TryParse(milliseconds, CultureInfo.InvariantCulture, out double took))
                saveMilliseconds.Add(took);
        }
    }

    /// <summary>How often each player is killed, if all together are killed that often.</summary>
    public static int KillsOfOne(int kills) => kills / Players + 1;

    /// <summary>
    /// Lets all players live side by side, each in a folder of his own. Whenever a game was killed, its player starts
    /// it again, until he has made enough changes.
    /// </summary>
    /// <param name="command">
    /// Starts a game that makes changes, counts them as `runCount`, and saves them by an <see cref="EndlessSave"/>.
    /// </param>
    /// <param name="settle">
    /// Called with a player's folder and the number of his changes, after the last kill: tells what he has in the end.
    /// </param>
    public static Task<KilledPlayer<T>[]> PlayAll<T>(
        string command,
        Uri server,
        int kills,
        Func<string, int, T> settle
    ) =>
        Task.WhenAll(
            Enumerable
                .Range(0, Players)
                .Select(player => Task.Run(() => Play(command, server, player, KillsOfOne(kills), settle)))
        );

    /// <summary>A game with nothing but its save and the content.</summary>
    /// <param name="clock">Without one, time passes only with the steps of the game.</param>
    public static Game Open(string folder, out SaveLoadDataManager save, TimeProvider? clock = null)
    {
        var game = new Game(clock);
        game.Add<IFiles>(new FolderFiles(folder));
        game.Add(new KeyValueStore(Game.Of<IFiles>()));
        game.Add<IChance>(new FreeChance());
        // A save is mended by what the tables allow.
        game.Add(GameDriver.SharedContent);
        save = new SceneObject("Save").Add<SaveLoadDataManager>();
        SleepingManagers.Add();
        save.InitializeFromLocal();
        return game;
    }

    /// <summary>A game without pictures whose player is signed in.</summary>
    public static Game Open(string folder, Uri server, out SaveLoadDataManager save)
    {
        Game game = Open(folder, out save, TimeProvider.System);
        game.Add(new ServerConnection(new HttpClient { Timeout = Timeout.InfiniteTimeSpan }, game.Clock));
        game.Add(new IdentityService(Game.Of<IFiles>(), Game.Own<AccountPassage>()));
        game.Add(new Texts(GameDriver.SharedContent));
        BackendEndpoints.SetRuntimeOverride($"{server}");
        var managers = new SceneObject("Managers");
        // These games have no copies of their saves on the server.
        managers.Add(new AuthManager { pullCloudAfterSignIn = false });
        managers.Add<UserCurrencyManager>();
        managers.Add<ShopManager>();
        managers.Add<ItemManager>();
        managers.Add<PersistentItemManager>();
        managers.Add<OutboundWatch>();
        Finish(game, BackgroundSignIn.SignInAsync());
        return game;
    }

    public static void Finish(Game game, Task task)
    {
        while (!task.IsCompleted)
            Step(game);
    }

    public static void Step(Game game)
    {
        game.Step();
        Thread.Sleep(1);
    }

    static KilledPlayer<T> Play<T>(string command, Uri server, int player, int kills, Func<string, int, T> settle)
    {
        string folder = Directory.CreateTempSubdirectory("soak-player-").FullName;
        int made = 0,
            killed = 0,
            lost = 0;
        for (; killed < kills || made < kills * ChangesEach; killed++)
        {
            int finished = LiveOnce(command, folder, server, made + ChangesEach, seed: killed * Players + player),
                found = CountChanges(folder);
            if (found < Math.Max(made, finished))
                lost++;
            made = found;
        }
        T end = settle(folder, made);
        int setAside =
            Directory.GetFiles(folder, "*.broken-*").Length + Directory.GetFiles(folder, "*deadletter*").Length;
        Directory.Delete(folder, recursive: true);
        return new(killed, made, lost, setAside, end);
    }

    /// <summary>Starts the game once and kills it a moment after it has printed that many changes.</summary>
    static int LiveOnce(string command, string folder, Uri server, int changes, int seed)
    {
        using Process game = Begin(command, folder, $"{server}", $"{seed}");
        int finished = 0;
        while (game.StandardOutput.ReadLine() is { } line)
        {
            // The last line may have been cut off, and other output of the game is no number.
            if (!int.TryParse(line, out int number) || number < finished || finished >= changes)
                continue;
            finished = number;
            if (finished < changes)
                continue;
            Thread.Sleep(new Random(seed).Next(100));
            game.Kill();
        }
        game.WaitForExit();
        // If a game ends in any other way, the next one would too, and the trial would never come to its end.
        return game.ExitCode is KilledBySignal or KilledOnWindows
            ? finished
            : throw new InvalidOperationException($"{command} gave up with seed {seed}.");
    }

    static Process Begin(params string[] command) =>
        Process.Start(
            new ProcessStartInfo(Environment.ProcessPath ?? "Soak", command) { RedirectStandardOutput = true }
        ) ?? throw new InvalidOperationException("The game could not be started.");

    static int CountChanges(string folder)
    {
        using Game game = Open(folder, out SaveLoadDataManager save);
        return save.Local.runCount;
    }
}
