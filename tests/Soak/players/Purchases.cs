/// <summary>
/// A bot plays a run, comes home and spends its karma at Hazel's counter. The next run must have what was bought there,
/// the one after must not, and no karma may be lost.
/// </summary>
sealed class Purchases(int runs, int seed)
{
    /// <summary>
    /// Limits each single wait, not a whole run.
    /// </summary>
    const float LongestSeconds = 60;
    /// <summary>
    /// Exclusive, as Random.Next takes it: a run wins 0 to 11 karma.
    /// </summary>
    const int MostKarma = 12;

    /// <summary>
    /// The order of this list is the index into _bought and into what Levels returns, so the two
    /// can be compared element by element.
    /// </summary>
    static readonly IReadOnlyList<KarmaShopStatType> _stats =
    [
        .. Enum.GetValues<KarmaShopStatType>().Where(static stat => stat != KarmaShopStatType.None),
    ];

    readonly WallClock _wall = new();
    readonly Random _chance = new(seed);
    readonly Findings _wrong = new(),
        _stuck = new(),
        _exceptions = new();

    /// <summary>The levels of each stat that were bought for the next run.</summary>
    int[] _bought = new int[_stats.Count];
    int _levels,
        _goods;

    /// <summary>How often the shop has changed since he came to the counter.</summary>
    int _changes;

    /// <summary>The lowest karma that was ever counted. It may never be negative.</summary>
    int _lowest;
    GameDriver _driver;
    GameManager _game;
    KarmaManager _karma;
    SaveLoadDataManager _save;
    Shopper _shopper;
    /// <summary>
    /// Strength at the start, before anything was bought. ExpectStrength multiplies these, so they
    /// must not be read again later.
    /// </summary>
    float _health,
        _attack;

    [Trial(
        "--purchases",
        "plays that many runs and spends the karma at Hazel's counter in between, and checks that each run "
            + "has what was bought for it"
    )]
    public static int Play(int runs = 2, int seed = 1) => new Purchases(runs, seed).Try();

    int Try()
    {
        using GameDriver driver = _driver = GameDriver.Start("1.Game", seed: seed, wallClock: _wall);
        Begin();
        for (int run = 0; run < runs; run++)
            TryOne(run);
        Trials.Tell(
            new
            {
                runs,
                seed,
                levels = _levels,
                goods = _goods,
                wrong = _wrong.Count,
                stuck = _stuck.Count,
                exceptions = _exceptions.Count,
            }
        );
        return _wrong.Count + _stuck.Count + _exceptions.Count == 0 ? 0 : 1;
    }

    void Begin()
    {
        _wall.Follow(_driver.Game);
        Watch.Over(_driver, _exceptions, () => $"--purchases {runs} --seed {seed}");
        _game = _driver.Find<GameManager>();
        _karma = _driver.Find<KarmaManager>();
        _save = _driver.Find<SaveLoadDataManager>();
        _shopper = new Shopper(_driver, _chance);
        // Starts at 0 and can only fall, so 0 in Spend proves that karma was never reported as
        // negative. It isn't reset between runs: once negative, each later Spend reports it too.
        _karma.OnKarmaChanged += level => _lowest = Math.Min(_lowest, level);
        _karma.OnShopStateChanged += () => _changes++;
        _driver.SignIn();
        Until(() => IsIn(GameManager.GameState.Camp), "the start");
        _health = _game.ActivePlayer.MaxHp;
        _attack = Stat(StatType.Attack);
    }

    void TryOne(int run)
    {
        try
        {
            GoOut();
            // The karma is won and brought home first, then spent. The levels bought here are what
            // GoOut expects in the next run.
            Spend(WinKarma());
        }
        catch (TimeoutException problem)
        {
            _stuck.Add($"run {run}: {problem.Message}");
            // A run that timed out may have stopped amid a transition or a pause, so both flags
            // are cleared before the restart. The expected levels are then read from the game, or
            // the next run would be blamed for this one.
            _game.onTransition = _game.onGameStop = false;
            _game.RestartRun(CampHub.Lobby);
            _bought = Levels();
        }
        finally
        {
            _exceptions.TakeErrors(_driver, $"run {run}");
        }
    }

    void GoOut()
    {
        // The clock must move on before satiety is read again, so that the refresh reckons with
        // the five hours.
        _wall.Begin += TimeSpan.FromHours(5);
        Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
        Until(() => fed.IsCompleted, "the meal");
        _game.OnStageClear();
        Until(() => IsIn(GameManager.GameState.InRun), "the way into the run");
        _wrong.Expect(
            Levels().SequenceEqual(_bought),
            $"bought were {string.Join(" ", _bought)}, and the run has {string.Join(" ", Levels())}"
        );
        ExpectStrength();
    }

    /// <summary>Wins karma in the run and comes home with it. What was bought for this run is gone then.</summary>
    int WinKarma()
    {
        int won = _chance.Next(MostKarma);
        _karma.AddKarmaShopPointsDirect(won, save: true, emitEvent: true);
        _game.RunEnd.GiveUp();
        // GoHome is more than a condition: each time it is polled it also answers what stands in
        // the way.
        Until(GoHome, "the way home");
        _wrong.Expect(
            (int)_karma.CurrentKarmaPoints == won,
            $"{won} karma was won, and he woke up with {_karma.CurrentKarmaPoints}"
        );
        _wrong.Expect(Levels().All(level => level == 0), $"he woke up with {string.Join(" ", Levels())}");
        // Nothing is bought for the next run yet, so ExpectStrength must find the strength of the
        // start again.
        _bought = new int[_stats.Count];
        ExpectStrength();
        return won;
    }

    void Spend(int karma)
    {
        _changes = 0;
        Until(_shopper.Step, "Hazel's counter");
        _bought = Levels();
        _levels += _bought.Sum();
        // Each level bought counts as one change of the shop, and the remaining changes count as
        // goods: 5 changes with 3 levels make 2 goods.
        _goods += _changes - _bought.Sum();
        // Adds up the prices of the levels reached: level 2 of a stat with costs 1, 2 and 3 has
        // cost 3.
        int spent = _karma.shopCatalog.statUpgrades.Sum(sold =>
            sold.levelCosts.Take(_karma.GetShopPermanentLevel(sold.type)).Sum()
        );
        // Not an equation, since goods cost karma too and their price isn't in the sum. Of 10
        // karma, 1 left and 6 for levels is fine; 5 left and 6 for levels is not.
        _wrong.Expect(
            _karma.CurrentKarmaPoints + spent <= karma && _lowest == 0,
            $"of {karma} karma {_karma.CurrentKarmaPoints} is left, and the levels cost {spent}"
        );
        _game.ProceedCampToLobby();
        Until(Arrive, "the lobby");
    }

    int[] Levels() => [.. _stats.Select(_karma.GetShopPermanentLevel)];

    float Stat(StatType stat) => _game.ActivePlayer?.AttributeSystem.GetCalculateStat(stat) ?? 0;

    bool IsIn(GameManager.GameState state) => _game.CurrentState == state && !_game.InGamePlayPauseCheck();

    void ExpectStrength()
    {
        // The shop's value is a share on top of the strength at the start: 0.2 turns 100 health
        // into 120.
        float healthNow = _health * (1 + _karma.Levels.ValueOf(KarmaShopStatType.Hp)),
            attackNow = _attack * (1 + _karma.Levels.ValueOf(KarmaShopStatType.Attack));
        // A difference below 1 is let pass as rounding. Without a hero both values count as 0,
        // which is then a finding.
        _wrong.Expect(
            Math.Abs((_game.ActivePlayer?.MaxHp ?? 0) - healthNow) < 1
                && Math.Abs(Stat(StatType.Attack) - attackNow) < 1,
            $"health {_game.ActivePlayer?.MaxHp} and attack {Stat(StatType.Attack)} should be {healthNow} and "
                + $"{attackNow}"
        );
    }

    /// <summary>
    /// The shopper's step comes first, so he goes on acting at each poll, and the rest is looked at
    /// only once he is done. Stones still pending or an open popup keep the wait going.
    /// </summary>
    bool Arrive() =>
        _shopper.Step()
        && IsIn(GameManager.GameState.Camp)
        && _game.CurrentRoom?.roomData.roomType == RoomType.Lobby
        && _save.ActiveRun.inventory.karmaShopPendingResonanceStones == 0
        && UIManager.Instance.CurrentOpenPopup is null;

    bool GoHome()
    {
        // Unanswered, this question would keep him from the camp until the wait times out.
        if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
            _driver.Click(question.GiveUpButton);
        Results.Read(_driver);
        return Whereabouts.IsHome && !_game.InGamePlayPauseCheck();
    }

    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestSeconds, what: what);
}
