/*
 * Starts a game server and a driven game in one process, signs in as a guest, cuts the line and
 * queues 2,000 spends of one StarGem each while the wall clock moves on seven days. Still offline,
 * it times calm steps, steps with a save, and steps with a save and a message. Then the line
 * returns and the game is stepped until the outbound queue is empty, with a check on the way that
 * messages leave from the front. Run owns the server and the save folder, Play does the rest and
 * waits for tasks by stepping the game.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody who has played for months changes two thousand things in a week without a line. When it is back, the server
/// must learn of them in order, while he goes on fighting and notices nothing.
/// </summary>
static class OfflineWeek
{
    /// <summary>
    /// Gems must stay above Changes, or the balance would run out before the server has learned of
    /// each spend.
    /// </summary>
    const int Changes = 2000,
        Tries = 500,
        Gems = 1_000_000;

    [Trial(
        "--offline",
        "plays a week without a line, with 2,000 changes, and measures the game while the server learns of them"
    )]
    public static async Task<int> Run()
    {
        Content content = ServerContent.Read();
        // Has to be set before the server starts with this content, because Play works out what
        // the server learned as Gems minus the balance it reports.
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = Gems;
        string folder = Directory.CreateTempSubdirectory("soak-offline-").FullName;
        await using GameServer server = await GameServer.Start(new() { Content = content });
        // Play blocks its thread with loops and sleeps, so it gets one of its own from the pool.
        int result = await Task.Run(() => Play(folder, server.Address));
        Directory.Delete(folder, recursive: true);
        return result;
    }

    static int Play(string folder, Uri server)
    {
        // Seconds for emptying the queue, milliseconds for the longest single step, and
        // milliseconds that a message may add to the median step with a save.
        const double MostSeconds = 60,
            LongestStep = 16,
            LongestEnqueue = 0.1;
        var clock = new WallClock(DateTimeOffset.UtcNow);
        using GameDriver driver = GameDriver.Start(
            "ground",
            files: new FolderFiles(folder),
            server: new SocketsHttpHandler(),
            wallClock: clock
        );
        // The driver needs the clock to start, and the clock needs the driver's game, so the
        // second half of the pair is set here.
        clock.Game = driver.Game;
        driver.Game.Enter();
        var line = new ServerLine();
        Game.Of<ServerConnection>().Line = line;
        BackendEndpoints.SetRuntimeOverride($"{server}");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        LateGame.Fill(save);
        // Nobody in the fight can die, so the load stays alike from the first measured step to the
        // last.
        driver.Put<Player>("warrior", 2, 2).HealthSystem.SetCheatImmortal(true);
        for (int i = 0; i < 5; i++)
            driver.Put<Enemy>("skeleton", 4 + i % 3, 3 + i).HealthSystem.SetCheatImmortal(true);
        Task entry = GuestEntry.SignInAsync();
        while (!entry.IsCompleted)
            Step(driver.Game);
        string uid = AuthRuntimeContext.Uid;

        line.IsCut = true;
        // The keys "1" to "2000" serve twice: as idempotency keys, and later as the order in which
        // the queue must shrink.
        string[] told = [.. Enumerable.Range(1, Changes).Select(change => $"{change}")];
        foreach (string key in told)
        {
            Spend(uid, key);
            // 7 / 2,000 of a day is 302.4 seconds, so the changes together fill the week.
            clock.Now += TimeSpan.FromDays(7.0 / Changes);
            // True for every tenth key, which makes 200 steps for the 2,000 changes.
            if (key.EndsWith('0'))
                Step(driver.Game);
        }
        // Each turn calls SaveToDisk again, so the loop ends at the first call whose task is
        // already complete when it comes back.
        while (!save.SaveToDisk().IsCompleted)
            Step(driver.Game);

        (List<double> enqueues, List<double> messages, List<double> saves, List<double> steps) = ([], [], [], []);
        // One try gives twelve calm samples, one with a save and one with a message. The twelve
        // unmeasured steps between keep the work of the save out of the message's sample.
        for (int i = 0; i < Tries; i++)
        {
            for (int calm = 0; calm < 12; calm++)
                steps.Add(Step(driver.Game));
            // The change alone must be saved too.
            saves.Add(Work(save.SaveGame) + Step(driver.Game));
            for (int calm = 0; calm < 12; calm++)
                Step(driver.Game);
            enqueues.Add(Work(() => Spend(uid, $"more {i}")));
            messages.Add(enqueues[^1] + Step(driver.Game));
            // Taken out again at once: left in the queue, the extra message would break the
            // comparison with the told keys and raise the learned count above Changes.
            DurableOutboundQueue.RemoveByIdempotencyKey(uid, QueueItemType.WalletMutateCurrency, $"more {i}");
        }

        line.IsCut = false;
        var busy = new List<double>();
        bool isInOrder = true;
        TimeSpan before = GC.GetTotalPauseDuration();
        long back = Stopwatch.GetTimestamp();
        while (
            DurableOutboundQueue.SnapshotForUid(uid) is { Count: > 0 } left
            && Stopwatch.GetElapsedTime(back).TotalSeconds < 2 * MostSeconds
        )
        {
            // What is left must be the tail of the told keys: with 1,990 messages left, "11" to
            // "2000". Checked at every twelfth step only, starting with the first.
            if (busy.Count % 12 == 0)
                isInOrder &= left.Select(item => item.idempotencyKey).SequenceEqual(told[^left.Count..]);
            busy.Add(Step(driver.Game));
        }
        // The pauses are those of the whole process, not of the game's thread alone.
        double garbage = (GC.GetTotalPauseDuration() - before).TotalMilliseconds;
        double seconds = Math.Round(Stopwatch.GetElapsedTime(back).TotalSeconds, 1);
        // Asked of the server and not read from the device, whose own count fell at once with each
        // spend. A balance of 998,000 means that 2,000 were learned.
        Task<WalletBalancesResponse> balances = BackendClients.Wallet.GetBalancesAsync(CancellationToken.None);
        while (!balances.IsCompleted)
            Step(driver.Game);
        long learned = Gems - balances.Result.entries.Single(entry => entry.currency == "StarGem").amount;
        driver.Game.Leave();
        // Kills.At is given sorted lists, and busy[^1] below is the longest step only after this.
        foreach (List<double> times in (List<double>[])[enqueues, messages, saves, steps, busy])
            times.Sort();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    changes = Changes,
                    learned,
                    isInOrder,
                    seconds,
                    stepMilliseconds = new
                    {
                        calm = Times(steps),
                        whileTelling = Times(busy),
                        withSave = Times(saves),
                        withSaveAndMessage = Times(messages),
                    },
                    enqueueMilliseconds = Times(enqueues),
                    garbageMilliseconds = Math.Round(garbage, 1),
                }
            )
        );
        // Comparing the two medians leaves the cost of the message itself, since both kinds of
        // step contain a save.
        return
            learned == Changes
            && isInOrder
            && seconds <= MostSeconds
            && busy[^1] <= LongestStep
            && Kills.At(messages, 0.5) - Kills.At(saves, 0.5) <= LongestEnqueue
            ? 0
            : 1;
    }

    static object Times(List<double> sorted) =>
        new
        {
            median = Math.Round(Kills.At(sorted, 0.5), 3),
            of99In100 = Kills.At(sorted, 0.99),
            longest = Kills.At(sorted, 1),
        };

    /// <summary>
    /// Lowers the device's count and queues the matching message, so both sides agree once the
    /// server has applied it. The delta in the payload must equal the change made here.
    /// </summary>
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

    /// <summary>In real time, as a window does it.</summary>
    static double Step(Game game)
    {
        // Sleeps for the rest of the step's share of a second and returns the work without the
        // sleep. A step that took longer gets a sleep of zero, and the lost time isn't caught up.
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
