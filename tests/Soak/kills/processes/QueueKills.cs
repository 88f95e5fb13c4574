using System.Diagnostics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Kills games again and again while they spend gems over a bad line: at random moments, and right between a change and
/// its message to the server. In the end save and server must count the same changes. Several players are tried at
/// once, to save time.
/// </summary>
static class QueueKills
{
    public const int Players = 4,
        ChangesEach = 40;
    const int Gems = 1_000_000;

    /// <summary>The exit codes of a killed process.</summary>
    const int KilledBySignal = 128 + 9,
        KilledOnWindows = -1;

    [Trial("--queue", "spends gems on a bad line, kills the game meanwhile, and compares what device and server count")]
    public static async Task<int> Run(int kills = 4)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = Gems;
        await using GameServer server = await GameServer.Start(new() { Content = content });
        Books[] books = await Task.WhenAll(
            Enumerable
                .Range(0, Players)
                .Select(player => Task.Run(() => Play(server.Address, player, kills / Players + 1)))
        );
        Trials.Tell(
            new
            {
                kills = books.Sum(one => one.Kills),
                changesOnDevice = books.Sum(one => one.Changes),
                changesOnServer = books.Sum(one => Gems - one.GemsOnServer),
                disagreeing = books.Count(one => !one.Agree),
                lostSaves = books.Sum(one => one.LostSaves),
                setAside = books.Sum(one => one.SetAside),
                secondsForTheRest = Math.Round(books.Max(one => one.SecondsForTheRest), 1),
            }
        );
        return books.All(one => one.Agree && one.LostSaves + one.SetAside == 0) ? 0 : 1;
    }

    static Books Play(Uri server, int player, int kills)
    {
        string folder = Directory.CreateTempSubdirectory("soak-queue-").FullName;
        (_, int killed, int lost) = LiveAll("--spend", folder, server, player, kills);
        Books books = Finish(folder, server) with
        {
            Kills = killed,
            LostSaves = lost,
            SetAside =
                Directory.GetFiles(folder, "*.broken-*").Length + Directory.GetFiles(folder, "*deadletter*").Length,
        };
        Directory.Delete(folder, recursive: true);
        return books;
    }

    [Trial("--spend", "is the game that --queue kills")]
    public static int SpendUntilKilled(string folder, Uri server, int seed)
    {
        var chance = new Random(seed);
        using Game game = Start(folder, server, out SaveLoadDataManager save);
        ServerLine line = Game.Of<ServerConnection>().Line;
        MayDieAfterChange(save, chance);
        var saving = new EndlessSave(save);
        for (int step = 0; ; step++)
        {
            BadLine.MayChange(line, chance);
            for (int changes = step < ChangesEach ? chance.Next(4) : 0; changes > 0; changes--)
            {
                save.Local.runCount++;
                if (!UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst("StarGem", -1, "soak", null))
                    return 1;
            }
            saving.Step();
            game.Step();
            Thread.Sleep(chance.Next(3));
        }
    }

    /// <summary>
    /// Lets every other game kill itself right after a change of the gems, before there is a message to the server.
    /// </summary>
    static void MayDieAfterChange(SaveLoadDataManager save, Random chance)
    {
        int? changesToLive = chance.Next(2) == 0 ? ChangesEach + chance.Next(ChangesEach) : null;
        int last = 0,
            seen = 0;
        UserCurrencyManager.Instance.OnStarGemChanged += _ =>
        {
            // The answers of the server change the gems too.
            if (last == save.Local.runCount)
                return;
            last = save.Local.runCount;
            if (chance.Next(3) == 0)
                save.SaveGame();
            if (seen == changesToLive)
            {
                save.SaveGame();
                Thread.Sleep(chance.Next(40));
                Process.GetCurrentProcess().Kill();
            }
            seen++;
        };
    }

    /// <summary>Starts the game again after each kill, until the player has made enough changes.</summary>
    /// <returns>
    /// How many changes the player has made, how often his game was killed, and how often a change had vanished that
    /// was on the disk.
    /// </returns>
    public static (int Made, int Killed, int Lost) LiveAll(
        string command,
        string folder,
        Uri server,
        int player,
        int kills
    )
    {
        int made = 0,
            killed = 0,
            lost = 0;
        for (; killed < kills || made < kills * ChangesEach; killed++)
        {
            int finished = LiveOnce(command, folder, server, made + ChangesEach, seed: killed * Players + player),
                found = Count(folder);
            if (found < Math.Max(made, finished))
                lost++;
            made = found;
        }
        return (made, killed, lost);
    }

    /// <summary>Starts the game once and kills it.</summary>
    /// <param name="command">
    /// Starts a game that prints how many of its changes are on the disk, whenever it knows.
    /// </param>
    /// <param name="changes">The game is killed a moment after it has printed that number.</param>
    static int LiveOnce(string command, string folder, Uri server, int changes, int seed)
    {
        using Process game = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath ?? "Soak", [command, folder, $"{server}", $"{seed}"])
            {
                RedirectStandardOutput = true,
            }
        ) ?? throw new InvalidOperationException("The game could not be started.");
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

    public static int Count(string folder)
    {
        using Game game = Kills.Start(folder, out SaveLoadDataManager save);
        return save.Local.runCount;
    }

    static Books Finish(string folder, Uri server)
    {
        const int LongestMinutes = 5;
        long start = Stopwatch.GetTimestamp();
        using Game game = Start(folder, server, out SaveLoadDataManager save);
        string uid = AuthRuntimeContext.Uid;
        while (
            DurableOutboundQueue.SnapshotForUid(uid).Count > 0
            && Stopwatch.GetElapsedTime(start).TotalMinutes < LongestMinutes
        )
            Step(game);
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        Task<WalletBalancesResponse> told = BackendClients.Wallet.GetBalancesAsync(CancellationToken.None);
        while (!told.IsCompleted)
            Step(game);
        return new()
        {
            Changes = save.Local.runCount,
            Gems = save.Server.starGem,
            GemsOnServer = (int)told.Result.entries.Single(entry => entry.currency == "StarGem").amount,
            SecondsForTheRest = seconds,
        };
    }

    public static Game Start(string folder, Uri server, out SaveLoadDataManager save)
    {
        Game game = Kills.Start(folder, out save, TimeProvider.System);
        game.Add(new ServerConnection(new HttpClient { Timeout = Timeout.InfiniteTimeSpan }, game.Clock));
        game.Add(new IdentityService(Game.Of<IFiles>(), Game.Own<AccountPassage>()));
        game.Add(GameDriver.SharedContent);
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
        Task entry = GuestEntry.SignInAsync();
        while (!entry.IsCompleted)
            Step(game);
        if (save.Local.runCount == 0)
            save.Server.starGem = Gems;
        return game;
    }

    public static void Step(Game game)
    {
        game.Step();
        Thread.Sleep(1);
    }

    sealed record Books
    {
        public int Kills,
            Changes,
            Gems,
            GemsOnServer,
            LostSaves,
            SetAside;
        public double SecondsForTheRest;

        public bool Agree => Changes == QueueKills.Gems - GemsOnServer && Gems == GemsOnServer;
    }
}
