using Engine;
using OutGame.Backend;

/// <summary>
/// A player collects lanterns and shells over a bad line, and the power fails at random moments. An interrupted run
/// goes on, and its foes drop the same things again. In the end the server must have counted each of them exactly once.
/// </summary>
sealed class EventKills(int kills, int runs, int seed) : PowerCuts(kills, seed)
{
    const int CoinsOfRun = 10,
        LongestLifeSeconds = 6;

    int _runs = runs,
        _run,
        _waits,
        _lanterns,
        _shells;

    [Trial(
        "--event-kills",
        "cuts connection and power while a player collects coins of events in runs, and checks that the "
            + "server has each exactly once"
    )]
    public static int Run(int kills = 5, int runs = 3, int seed = 1) => new EventKills(kills, runs, seed).Try();

    protected override object Figures =>
        new
        {
            lives = Life,
            runs = _runs,
            lanterns = _lanterns,
            shells = _shells,
        };

    protected override bool HasDoneEnough => _run >= _runs;

    protected override void Prepare(Content content)
    {
        // The events never end, and no day is full.
        foreach (ServerEvent one in content.All<ServerEvent>().Where(static one => one.dropsADay > 0))
        {
            one.dropsADay = 100_000;
            one.round = new() { days = 3000, last = 3000 };
        }
    }

    protected override void Begin(GameDriver driver)
    {
        driver.SignIn();
        Device.Step(30);
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
    }

    protected override void Play(GameDriver driver)
    {
        if (_run >= _runs)
            _runs++;
        try
        {
            PlayRun(driver, driver.Find<SaveLoadDataManager>());
        }
        // A player who never gets an answer closes the game, too.
        catch (TimeoutException) { }
    }

    protected override void Compare(GameDriver driver)
    {
        for (int tries = 0; tries < 5; tries++)
        {
            driver.Ask(static ct => GenericEventRuntime.FlushPendingAsync(ct));
            RunSettlement.SettleLeft();
            Device.Step(5 * Clock.StepsPerSecond);
        }
        _lanterns = (int)
            driver
                .Ask(static ct => BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true))
                .events.Single(static one => one.resourceId == "harvest_lanterns")
                .balance;
        _shells = driver.Ask(static ct => BackendClients.EventShell.GetStatusAsync(ct)).eventCoin;
        int expected = _runs * CoinsOfRun;
        Wrong.Expect(
            (_lanterns, _shells) == (expected, expected),
            $"{_lanterns} lanterns and {_shells} shells are there in place of {expected}"
        );
    }

    void PlayRun(GameDriver driver, SaveLoadDataManager save)
    {
        _waits = 0;
        driver.Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true));
        BeginRun(save);
        if (Chance.Next(3) == 0)
            Device.CutAt(Chance.Next(1, 120));
        bool isCalm = Chance.Next(3) != 0;
        if (!isCalm)
            driver.Server.LostAnswers = 1;
        driver.Server.IsDouble = Chance.Next(3) == 0;
        if (Gather(driver, isCalm))
            EndRun(driver, save);
        if (Chance.Next(2) == 0)
            Device.Cut();
    }

    void BeginRun(SaveLoadDataManager save)
    {
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        save.ActiveRun.runInProgress = true;
        save.ActiveRun.runId = $"run {_run}";
        save.ActiveRun.runSeed = 1;
        save.Progress.gameMode = GameModeType.Normal;
        save.Progress.currentStage = StageType.Prison;
        save.OpenRunSessionReportBufferIfNeeded("trial");
        GenericEventRuntime.BeginCurrentRun();
    }

    /// <returns>Whether he has found all of this run.</returns>
    bool Gather(GameDriver driver, bool isCalm)
    {
        Item lantern = driver.Content.Get<Item>("HalloweenEventCurrency");
        int found = 0;
        for (
            int steps = Chance.Next(1, LongestLifeSeconds) * Clock.StepsPerSecond;
            steps > 0 && Device.HasPower;
            steps--
        )
        {
            if (steps % 20 == 0 && (FoesDrop() || isCalm && HasWaited()))
                PickUp(lantern, $"{_run} {found++}");
            if (found == CoinsOfRun)
                return true;
            Device.Step();
        }
        return false;
    }

    static bool FoesDrop()
    {
        // As each room does.
        GenericEventRuntime.BeginCurrentRun();
        return GenericEventRuntime.HasActiveMonsterDrop(
            DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common)
        );
    }

    /// <summary>
    /// Waits in real time, because on a busy machine the game makes many steps before an answer comes. When foes still
    /// drop nothing after that, the server has heard of the end of this run and the save has not. Then the player
    /// collects as if they did: the server has had all coins of this run already.
    /// </summary>
    bool HasWaited()
    {
        Thread.Sleep(30);
        _waits++;
        return _waits > 15;
    }

    static void PickUp(Item lantern, string key)
    {
        GenericEventRuntime.TryRecordPickup(lantern, 1, 0, key);
        ShellCollectEventService
            .Instance.GrantMonsterDropAsync(
                1,
                ShellCollectEventService.BuildMonsterDropIdempotencyKey(key, 0),
                CancellationToken.None
            )
            .Watch("a shell");
    }

    void EndRun(GameDriver driver, SaveLoadDataManager save)
    {
        driver.Server.IsCut = Chance.Next(4) == 0;
        RunSettlement.Begin("death");
        EmptyRun.ForgetIdentity(save.ActiveRun);
        // The run is over only when the save on the disk says so.
        driver.FinishSaving();
        if (Device.HasPower)
            _run++;
    }
}
