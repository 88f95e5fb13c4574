using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A player with a large save makes two thousand changes in a week without a connection. When it is back, the server
/// must learn of them in order, and he must not notice it in his fight.
/// </summary>
sealed class OfflineWeek(GameDriver driver, WallClock clock)
{
    const int Changes = 2000,
        Tries = 500,
        Gems = 1_000_000;
    const double MostSeconds = 60,
        LongestStepMilliseconds = 16,
        LongestEnqueueMilliseconds = 0.1;

    readonly string[] _told = [.. Enumerable.Range(1, Changes).Select(change => $"{change}")];
    readonly SaveLoadDataManager _save = driver.Find<SaveLoadDataManager>();

    /// <summary>How many milliseconds each change took.</summary>
    readonly List<double> _enqueues = [];

    /// <summary>
    /// How many milliseconds steps took: with a message and a save, with only a save, with neither, and while the
    /// server was learning.
    /// </summary>
    readonly List<double> _messages = [],
        _saves = [],
        _steps = [],
        _busy = [];
    string _uid = "";
    bool _isInOrder = true;
    double _garbage;

    [Trial(
        "--offline",
        "plays a week without a line, with 2,000 changes, and measures the game while the server learns of them"
    )]
    public static async Task<int> Run()
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = Gems;
        string folder = Directory.CreateTempSubdirectory("soak-offline-").FullName;
        await using GameServer server = await GameServer.Start(new() { Content = content });
        int result = await Task.Run(() => Play(folder, server.Address));
        Directory.Delete(folder, recursive: true);
        return result;
    }

    static int Play(string folder, Uri server)
    {
        var clock = new WallClock(DateTimeOffset.UtcNow);
        using GameDriver driver = GameDriver.Start(
            "ground",
            files: new FolderFiles(folder),
            server: new SocketsHttpHandler(),
            wallClock: clock
        );
        clock.Game = driver.Game;
        driver.Game.Enter();
        var line = new ServerLine();
        Game.Of<ServerConnection>().Line = line;
        BackendEndpoints.SetRuntimeOverride($"{server}");
        var week = new OfflineWeek(driver, clock);
        week.Begin();
        line.IsCut = true;
        week.PlayWithoutLine();
        week.MeasureChanges();
        line.IsCut = false;
        week.LetServerLearn();
        long learned = week.CountAtServer();
        driver.Game.Leave();
        return week.Tell(learned) ? 0 : 1;
    }

    /// <summary>
    /// How long it took the server to learn everything, in seconds of the game, since a busy machine would need more
    /// real time.
    /// </summary>
    double Seconds => Math.Round(_busy.Count / (double)Clock.StepsPerSecond, 1);

    /// <summary>Puts a player with a large save into a fight that never ends.</summary>
    void Begin()
    {
        _save.InitializeFromLocal();
        LateGame.Fill(_save);
        driver.Put<Player>("warrior", 2, 2).HealthSystem.SetCheatImmortal(true);
        for (int i = 0; i < 5; i++)
            driver.Put<Enemy>("skeleton", 4 + i % 3, 3 + i).HealthSystem.SetCheatImmortal(true);
        StepUntilDone(BackgroundSignIn.SignInAsync());
        _uid = AuthRuntimeContext.Uid;
    }

    void PlayWithoutLine()
    {
        foreach (string key in _told)
        {
            Spend(_uid, key);
            clock.Begin += TimeSpan.FromDays(7.0 / Changes);
            if (key.EndsWith('0'))
                Step(driver.Game);
        }
        while (!_save.SaveToDisk().IsCompleted)
            Step(driver.Game);
    }

    void MeasureChanges()
    {
        for (int i = 0; i < Tries; i++)
        {
            for (int calm = 0; calm < 12; calm++)
                _steps.Add(Step(driver.Game));
            // Each change is also saved, so a save alone is measured to compare with.
            _saves.Add(Work(_save.SaveGame) + Step(driver.Game));
            for (int calm = 0; calm < 12; calm++)
                Step(driver.Game);
            _enqueues.Add(Work(() => Spend(_uid, $"more {i}")));
            _messages.Add(_enqueues[^1] + Step(driver.Game));
            DurableOutboundQueue.RemoveByIdempotencyKey(_uid, QueueItemType.WalletMutateCurrency, $"more {i}");
        }
    }

    void LetServerLearn()
    {
        TimeSpan before = GC.GetTotalPauseDuration();
        while (DurableOutboundQueue.SnapshotForUid(_uid) is { Count: > 0 } left && Seconds < 2 * MostSeconds)
        {
            if (_busy.Count % 12 == 0)
                _isInOrder &= left.Select(item => item.idempotencyKey).SequenceEqual(_told[^left.Count..]);
            _busy.Add(Step(driver.Game));
        }
        _garbage = (GC.GetTotalPauseDuration() - before).TotalMilliseconds;
    }

    long CountAtServer()
    {
        Task<WalletBalancesResponse> balances = BackendClients.Wallet.GetBalancesAsync(CancellationToken.None);
        StepUntilDone(balances);
        return Gems - balances.Result.entries.Single(entry => entry.currency == "StarGem").amount;
    }

    /// <returns>Whether all is as it should be.</returns>
    bool Tell(long learned)
    {
        foreach (List<double> times in (List<double>[])[_enqueues, _messages, _saves, _steps, _busy])
            times.Sort();
        Trials.Tell(
            new
            {
                changes = Changes,
                learned,
                isInOrder = _isInOrder,
                seconds = Seconds,
                stepMilliseconds = new
                {
                    calm = Sorted.Summary(_steps),
                    whileTelling = Sorted.Summary(_busy),
                    withSave = Sorted.Summary(_saves),
                    withSaveAndMessage = Sorted.Summary(_messages),
                },
                enqueueMilliseconds = Sorted.Summary(_enqueues),
                garbageMilliseconds = Math.Round(_garbage, 1),
            }
        );
        return learned == Changes
            && _isInOrder
            && Seconds <= MostSeconds
            // A step that is no longer than the longest calm one isn't noticed.
            && _busy[^1] <= Math.Max(LongestStepMilliseconds, _steps[^1])
            && Sorted.At(_messages, 0.5) - Sorted.At(_saves, 0.5) <= LongestEnqueueMilliseconds;
    }

    void StepUntilDone(Task task)
    {
        while (!task.IsCompleted)
            Step(driver.Game);
    }

    static void Spend(string uid, string key)
    {
        SaveLoadDataManager.Instance.Server.starGem--;
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = uid,
                type = QueueItemType.WalletMutateCurrency,
                idempotencyKey = key,
                payloadJson = """{"currency":"StarGem","delta":-1,"reason":"soak"}""",
            }
        );
    }

    /// <summary>Steps in real time, as a window does. Returns how many milliseconds the step took.</summary>
    static double Step(Game game)
    {
        double milliseconds = Work(game.Step);
        Thread.Sleep(TimeSpan.FromMilliseconds(Math.Max(0, 1000.0 / Clock.StepsPerSecond - milliseconds)));
        return milliseconds;
    }

    static double Work(Action work)
    {
        double before = WorkTime.Milliseconds;
        work();
        return WorkTime.Milliseconds - before;
    }
}
