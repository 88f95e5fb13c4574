using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player goes to the raid at the border over a bad line, and the power fails anywhere between his tap and the
/// result. Each fight must have cost one key, and have one score at most.
/// </summary>
sealed class RaidKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const double LongestSecondsToField = 8,
        LongestWaySeconds = 60,
        LongestFightSeconds = 6,
        LongestResultSeconds = 5;

    /// <summary>The result is on the disk at the latest that long after the fight.</summary>
    const double SecondsToKeep = 0.5;

    readonly RaidRules _rules = GameDriver.SharedContent.Get<RaidRules>(RaidRules.ResourceName);
    Visit _visit;
    int _fought,
        _scored,
        _unpaid;

    /// <summary>A key was paid for a fight that never began, so the next one is free.</summary>
    bool _isPaidFor;

    [Trial(
        "--raid-kills",
        "goes to the border, cuts the power anywhere until the result is read, and counts keys and scores"
    )]
    public static int Run(int kills = 10, int seed = 1) => new RaidKills(kills, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures =>
        new
        {
            fought = _fought,
            scored = _scored,
            unpaid = _unpaid,
        };

    protected override bool IsCompared => Life > 0;

    protected override void BetweenLives()
    {
        // Before the first season there are no fights at the border.
        if (_rules.Begin > Wall.GetUtcNow())
            Wall.Begin += _rules.Begin - Wall.GetUtcNow();
    }

    protected override void Begin(GameDriver driver)
    {
        driver.SignIn();
        Task opened = Server.MarkDeveloper(AuthRuntimeContext.Uid);
        driver.StepUntil(() => opened.IsCompleted && Whereabouts.IsInCamp, 60);
        Read(driver);
    }

    /// <summary>Goes to the border and fights, until the power fails.</summary>
    protected override void Play(GameDriver driver)
    {
        // The next day has new keys.
        Device.WaitForNoon();
        Read(driver);
        Visit visit = _visit = new() { Keys = Keys(driver), Coins = Coins(driver) };
        BorderBlockadePopupController screen = Open(driver);
        BadLine.Disturb(driver.Server, Chance);
        screen.loadout.deploy.Press();
        if (Chance.Next(4) == 0)
            screen.loadout.deploy.Press();
        // One time in three the power fails on the way there.
        double secondsOfPower = Chance.Next(3) == 0 ? Chance.NextDouble() * LongestSecondsToField : 30;
        PlayFor(driver, secondsOfPower, static () => !Popups.Get<BlessingRaidPopup>().IsOpen);
        visit.Run = BorderBlockadeService.Instance.PendingRun;
        if (Popups.Get<BlessingRaidPopup>().IsOpen)
            visit.FellAt = Fight(driver, driver.Find<GameManager>());
        visit.KilledAt = driver.Game.Clock.RealTime;
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        Visit visit = _visit;
        string uid = AuthRuntimeContext.Uid;
        driver.StepUntil(
            () =>
                !DurableOutboundQueue
                    .SnapshotForUid(uid)
                    .Any(static item => item.type == QueueItemType.BorderBlockadeSubmitRun),
            200
        );
        int paid = visit.Keys - Keys(driver),
            earned = Coins(driver) - visit.Coins,
            worth = visit.Run is { } run
                ? (int)Math.Ceiling((double)_rules.coinsForVictory * run.bossDamageDealt / Math.Max(1, run.bossMaxHp))
                : 0;
        bool mustBeThere = worth > 0 && visit.KilledAt - visit.FellAt > SecondsToKeep;
        bool mustPay = visit.FellAt is not null && !_isPaidFor,
            isPaidRight = paid == 1 ? !_isPaidFor : paid == 0 && !mustPay;
        Wrong.Expect(
            isPaidRight && (earned == worth || earned == 0 && !mustBeThere),
            $"life {Life}: paid {paid}, earned {earned} of {worth}, paid before: {_isPaidFor}, "
                + $"{visit.KilledAt - visit.FellAt:0.00} s after the end"
        );
        _isPaidFor = IsAttemptWaiting() && (_isPaidFor || paid > 0);
        if (visit.FellAt is not null)
            _fought++;
        if (earned > 0)
            _scored++;
        if (paid == 0)
            _unpaid++;
        Wrong.TakeErrors(driver, $"life {Life}");
        if (IsLast)
            Wrong.Expect(_fought > 0, "he has never fought");
    }

    /// <summary>Reads from the server what the game reads when a day begins.</summary>
    static void Read(GameDriver driver)
    {
        driver.Ask(_ => driver.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
        driver.Ask(_ => BorderBlockadeService.Instance.GetActiveEventsAsync(forceRefresh: true));
    }

    static int Keys(GameDriver driver) => driver.Ask(BackendClients.Wallet.GetKeysAsync).dimensionKey;

    static int Coins(GameDriver driver) =>
        driver
            .Ask(_ => BorderBlockadeService.Instance.GetActiveEventsAsync(forceRefresh: true))
            .seasons[0]
            .rewardBalance;

    static bool IsAttemptWaiting() =>
        Game.Of<KeyValueStore>().GetText("border_blockade.paid_attempt.v1." + AuthRuntimeContext.Uid).Length > 0;

    static BorderBlockadePopupController Open(GameDriver driver)
    {
        Popups.Open<BorderBlockadePopup>();
        driver.Run(0.6f);
        BorderBlockadePopupController screen = Popups.Get<BorderBlockadePopup>().controller;
        screen.party.Party.Put(0, new() { playerType = PlayerType.Warrior }, screen.Season);
        screen.enter.Press();
        driver.Run(0.5f);
        return screen;
    }

    /// <returns>When the fight ended; null when the power failed before.</returns>
    double? Fight(GameDriver driver, GameManager manager)
    {
        Popups.Get<BlessingRaidPopup>().Controller.Cancel();
        if (Meet(driver, manager) is not { } boss || Chance.Next(6) == 0)
            return null;
        PlayFor(driver, Chance.NextDouble() * LongestFightSeconds, () => manager.ActivePlayer is { IsDie: false });
        Wall.Begin += TimeSpan.FromMinutes(2);
        HealthSystem health = boss.HealthSystem;
        health.TakeDamage(new() { DamageAmount = Chance.Next(2) == 0 ? health.CurrentHp : health.CurrentHp / 2 });
        if (!boss.IsDie)
            manager.ActivePlayer?.ForceKill();
        double fell = driver.Game.Clock.RealTime + (boss.IsDie ? 0 : 1);
        // Often the power fails right after the last blow.
        double left = Chance.Next(2) == 0 ? Chance.NextDouble() * 0.05 : Chance.NextDouble() * LongestResultSeconds;
        PlayFor(driver, left, static () => true);
        return fell;
    }

    /// <summary>Crosses the bridge, until the boss fights. Null when he never does.</summary>
    EnemyBoss? Meet(GameDriver driver, GameManager manager)
    {
        EnemyBoss? boss = null;
        PlayFor(driver, LongestWaySeconds, () =>
        {
            boss = manager.CurrentRoom?.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault();
            if (boss is null && !manager.InGamePlayPauseCheck())
                driver.Press(Key.W);
            return boss is not { Time.IsRunning: true };
        });
        return boss;
    }

    void PlayFor(GameDriver driver, double seconds, Func<bool> goesOn)
    {
        double end = driver.Game.Clock.RealTime + seconds;
        while (driver.Game.Clock.RealTime < end && goesOn())
            Device.Step();
    }

    /// <summary>What the player had when he set out, and how far he got.</summary>
    sealed class Visit
    {
        public int Keys,
            Coins;
        public BorderBlockadeService.PendingRunContext? Run;

        /// <summary>When the fight ended; null when the power failed before.</summary>
        public double? FellAt;
        public double KilledAt;
    }
}
