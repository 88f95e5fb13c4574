/*
 * Takes four measures in one game whose wall clock stands within a round of the lantern event.
 * With the line cut it lets foes fall and counts the reads through CountedFiles, which wraps the
 * game's files. Then it signs in on the open line, begins a second run, waits until the event is
 * active and times the pickups. Last come the bytes that refreshing the gauge allocates and the
 * longest time while the event's page opens. Each measure has a limit, and one that misses it
 * fails the trial.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;
using OutGame.Backend;

/// <summary>
/// What events cost a fight: foes that fall while none runs, a lantern that is picked up, the gauge at rest, and the
/// first look at a page.
/// </summary>
static class EventTimes
{
    const int Foes = 500,
        Seconds = 5,
        Picked = 50;

    [Trial(
        "--event-times",
        "counts what is read from the disk while 500 foes fall without an event, and measures a counted pickup, "
            + "the gauge at rest and the first opening of an event's page"
    )]
    public static int Measure()
    {
        // The clock is set by the event's own round, one hour after its start, so the event runs
        // whatever the machine's date is.
        DateTimeOffset autumn = DateTimeOffset.FromUnixTimeMilliseconds(
            GameDriver
                .SharedContent.All<ServerEvent>()
                .Single(static one => one.resourceId == "harvest_lanterns")
                .round.At(new DateTimeOffset(2026, 10, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds())
                .From
        );
        var clock = new WallClock(autumn.AddHours(1));
        var files = new CountedFiles();
        using GameDriver driver = GameDriver.Start("ground", files: files, wallClock: clock);
        // The clock is needed to start the game, so it can be given the game only afterwards.
        clock.Game = driver.Game;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        LootTable table = DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common);
        driver.SignIn("nobody");
        driver.Server.IsCut = true;
        Begin("without");
        // Taken after the run has begun, so that loading and starting don't count. The difference
        // after the loop holds what was read while the foes fell.
        int reads = files.Reads;
        for (int foe = 0; foe < Foes; foe++)
        {
            GenericEventRuntime.HasActiveMonsterDrop(table);
            table.GetMonsterDrops();
        }
        reads = files.Reads - reads;
        driver.Server.IsCut = false;
        driver.SignIn();
        GenericEventStatus lanterns = driver
            .Ask(static ct => BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true))
            .events.Single(static one => one.resourceId == "harvest_lanterns");
        Begin("with");
        // Before the event is active a pickup might not be counted, and the times would be of work
        // that isn't done.
        driver.StepUntil(() => GenericEventRuntime.HasActiveMonsterDrop(table), maxSeconds: 20);
        Item lantern = driver.Content.Get<Item>("HalloweenEventCurrency");
        var pickups = new List<double>();
        for (int i = 0; i < Picked; i++)
        {
            long start = Stopwatch.GetTimestamp();
            GenericEventRuntime.TryRecordPickup(lantern, 1, 0, $"a foe in the third room of some floor {i}");
            pickups.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // Lets the game go on between pickups, outside the measured time.
            driver.Run(0.1f);
        }
        pickups.Sort();
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        ShellCollectEventGaugeUI gauge = driver.Open<ShellCollectEventGaugeUI>();
        driver.Run(Seconds);
        // The smallest of five rounds counts, so an allocation that comes only now and then
        // doesn't fail the trial, while one in each refresh does.
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int look = 0; look < 5; look++)
                gauge.RefreshFromCache();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        var shown = new ShownGame(driver);
        shown.VisitGate();
        // The page is bound and opened within the measured run. Its status was fetched earlier, so
        // no answer is waited for here.
        double longest = shown.Run(first: () =>
        {
            GenericEventPopupUI page = Popups.Get<GenericEventPopupUI>();
            page.Bind(
                lanterns,
                driver.Content.Get<GenericEventResources>("harvest-lanterns"),
                DailyResetPolicy.NowUtcMs
            );
            page.Open();
        });
        // Of 50 sorted times these are at index 25 and 48. Taking the second slowest leaves out a
        // single outlier; it is reported but has no limit.
        double median = pickups[Picked / 2],
            slow = pickups[^2];
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    filesReadWithoutEvent = reads,
                    pickupMilliseconds = Math.Round(median, 3),
                    slowPickupMilliseconds = Math.Round(slow, 3),
                    gaugeBytes = least,
                    openMilliseconds = longest,
                }
            )
        );
        return reads == 0 && median < 1 && least == 0 && longest < 30 ? 0 : 1;

        void Begin(string run)
        {
            save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
            (save.ActiveRun.runInProgress, save.ActiveRun.runId, save.ActiveRun.runSeed) = (true, run, 1);
            (save.Progress.gameMode, save.Progress.currentStage) = (GameModeType.Normal, StageType.Prison);
            GenericEventRuntime.BeginCurrentRun();
            driver.Run(1);
        }
    }

    /// <summary>Counts who reads.</summary>
    sealed class CountedFiles : IFiles
    {
        readonly ForgetfulFiles _files = new();

        public int Reads { get; private set; }

        /// <summary>
        /// Counts each call, also one for a name that isn't there. Has and Names don't count.
        /// </summary>
        public byte[]? Read(string name)
        {
            Reads++;
            return _files.Read(name);
        }

        public bool Has(string name) => _files.Has(name);

        public void Write(string name, ReadOnlySpan<byte> content) => _files.Write(name, content);

        public void Append(string name, ReadOnlySpan<byte> content) => _files.Append(name, content);

        public void Move(string from, string to) => _files.Move(from, to);

        public void Delete(string name) => _files.Delete(name);

        public IReadOnlyList<string> Names() => _files.Names();

        public void Flush() => _files.Flush();
    }
}
