using static FirstHoursFigures;

/// <summary>A new player in his first hours: one run after the other, and the camp between them.</summary>
sealed class FirstAccount : IDisposable
{
    const float LongestRoomSeconds = 240,
        LongestWaitSeconds = 120;

    /// <summary>
    /// In how many of a hundred seconds a careful player pays attention to warnings in his first run, how many more in
    /// each later one, and at most. With these he falls in his first run where people do who are new to the game.
    /// </summary>
    const int FirstLooking = 60,
        MoreLooking = 10,
        MostLooking = 90;

    /// <summary>The floor that counts as reached when the boss of the tenth has fallen.</summary>
    const int AfterLastFloor = 11;

    readonly int _number;
    readonly bool _isCareful;
    readonly FirstHoursFigures _figures;
    readonly Findings _wrong;
    readonly Random _chance;
    readonly WallClock _wall = new();
    readonly GameDriver _driver;
    readonly GameManager _game;
    readonly SaveLoadDataManager _save;
    readonly Shopper _shopper;
    readonly CampWalk _walk;

    /// <summary>Who has hit the hero last.</summary>
    string _feller = "?";
    int _looking;

    public FirstAccount(int number, bool isCareful, FirstHoursFigures figures, Findings wrong)
    {
        _number = number;
        _isCareful = isCareful;
        _figures = figures;
        _wrong = wrong;
        _chance = new Random(number);
        _driver = GameDriver.Start("1.Game", seed: number, wallClock: _wall);
        _wall.Follow(_driver.Game);
        Watch.Over(_driver, wrong, () => $"account {number}");
        _game = _driver.Find<GameManager>();
        _save = _driver.Find<SaveLoadDataManager>();
        _shopper = new Shopper(_driver, _chance) { IsSensible = true };
        _walk = new CampWalk(_driver, _chance);
    }

    public void Dispose() => _driver.Dispose();

    /// <param name="reached">Gets the last floor of each run.</param>
    public void PlayUntilWon(int runs, List<int> reached)
    {
        Arrive();
        bool isWon = false;
        for (int run = 1; run <= runs && !isWon; run++)
        {
            Eat();
            GoIntoCamp();
            isWon = PlayRun(run, reached);
        }
    }

    /// <summary>Plays until the chest of the daily quests is open, whether he wins runs or not.</summary>
    /// <inheritdoc cref="PlayUntilWon"/>
    public void PlayDay(int runs, List<int> reached)
    {
        Arrive();
        for (int run = 1; run <= runs; run++)
        {
            GoIntoCamp();
            if (TakeQuests())
                return;
            PlayRun(run, reached);
        }
    }

    void Arrive()
    {
        _driver.SignIn();
        Until(static () => Whereabouts.IsInCamp, "the start");
        // As the title does, or what each account begins with would seem to be won in a run.
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    void GoIntoCamp() => Until(() => _shopper.Step() && _walk.GoToLobby(), "the way into the camp");

    /// <returns>Whether he has won.</returns>
    bool PlayRun(int number, List<int> reached)
    {
        var run = new RunFigures { Account = _number, Number = number };
        _figures.Runs.Add(run);
        _looking = Math.Min(MostLooking, FirstLooking + MoreLooking * (number - 1));
        SetOut(run);
        Fight(run);
        reached.Add(run.IsWon ? AfterLastFloor : run.Floor);
        Until(GoHome, "the way home");
        _wrong.TakeErrors(_driver, $"account {_number}, run {number}");
        return run.IsWon;
    }

    void Eat()
    {
        _wall.Begin += TimeSpan.FromHours(5);
        Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
        Until(() => fed.IsCompleted, "the meal");
    }

    void SetOut(RunFigures run)
    {
        _walk.VisitAltars();
        Until(() => _shopper.Step() && _walk.GoToGate(), "the way to the gate");
        _driver.Run(0.5f);
        double start = _driver.Game.Clock.RealTime;
        _walk.SetOut();
        Until(static () => Whereabouts.IsInRun, "the way into the run");
        Until(() => !_game.InGamePlayPauseCheck(), "the first key that counts");
        run.DarkSeconds = Math.Round(_driver.Game.Clock.RealTime - start, 2);
    }

    /// <returns>Whether the chest is open.</returns>
    bool TakeQuests()
    {
        _walk.TakeQuests();
        DailyQuestManager quests = _driver.Find<DailyQuestManager>();
        _figures.QuestLooks.Add(
            new(
                _number,
                quests.MilestoneClaimed,
                Math.Round(_driver.Game.Clock.RealTime / 60, 1),
                _driver.Find<UserCurrencyManager>().StarGem,
                _save.Server.satiety,
                string.Join(
                    ", ",
                    quests.SelectedQuests.Select(quest =>
                        $"{quest} {quests.GetQuestProgress(quest)}/"
                        + $"{quests.Config.GetQuestById(quest)?.targetValue}"
                    )
                )
            )
        );
        return quests.MilestoneClaimed;
    }

    void Fight(RunFigures run)
    {
        var visitor = new Visitor(_driver, _chance) { IsSensible = true };
        Player? known = null;
        _feller = "?";
        while (_game.CurrentState == GameManager.GameState.InRun && !IsResultOpen)
        {
            Player hero = _game.ActivePlayer;
            if (known != hero)
                hero.HealthSystem.OnDamaged += hit => _feller = NameOf(hit);
            known = hero;
            Cross(_game.CurrentRoom, hero, visitor, run);
        }
    }

    static string NameOf(DamageInfo hit) =>
        hit.IsFromTrap ? "a trap"
        : hit.Attacker?.Get<Enemy>() is { } foe ? foe.enemyType.ToString()
        : hit.AttackData is { } attack ? attack.ToString()
        : "?";

    void Cross(RoomController room, Player hero, Visitor visitor, RunFigures run)
    {
        run.Floor = _save.CurrentFloorInStage + 1;
        if (!_figures.Floors.TryGetValue(run.Floor, out FloorFigures? floor))
            _figures.Floors[run.Floor] = floor = new();
        var count = new RoomCount(_driver, room, hero, visitor, floor);
        Walk(room, hero, visitor, floor, count);
        run.Add(count.End());
        run.Attack = hero.AttributeSystem.GetCalculateStat(StatType.Attack);
        run.IsWon = IsResultOpen && hero is { IsDie: false, CurrentHp: > 0 };
        if (IsResultOpen && !run.IsWon)
        {
            floor.Fell++;
            run.Feller = _feller;
            _figures.Fellers.Add($"{run.Floor:00} {_feller}");
        }
    }

    /// <summary>Plays until he is in the next room, or the run is over.</summary>
    void Walk(RoomController room, Player hero, Visitor visitor, FloorFigures floor, RoomCount count)
    {
        var crossing = new Crossing(_driver, room, hero, visitor, _chance, () =>
            _isCareful && _chance.Next(100) < _looking
        );
        double start = _driver.Game.Clock.RealTime;
        bool isHelped = false;
        for (int step = 0; IsIn(room); step++)
        {
            double seconds = _driver.Game.Clock.RealTime - start;
            _driver.Step();
            count.Look();
            if (seconds > LongestRoomSeconds && !isHelped)
            {
                isHelped = true;
                floor.Stuck++;
                room.KillAllEnemies();
            }
            if (seconds > LongestRoomSeconds * 1.5)
                throw new TimeoutException(
                    $"no way out of floor {_save.CurrentFloorInStage + 1}: {Whereabouts.Describe()}"
                );
            if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
            {
                crossing.Fighter.LetGo();
                _driver.Click(question.GiveUpButton);
                continue;
            }
            crossing.Act(step);
        }
        crossing.Fighter.LetGo();
    }

    /// <summary>Whether he is in that room, or on the way to the next one.</summary>
    bool IsIn(RoomController room) =>
        !IsResultOpen && (_game.CurrentRoom == room || _game.CurrentRoomPhase == GameManager.RoomPhase.None);

    bool GoHome()
    {
        Results.Read(_driver);
        return Whereabouts.IsHome;
    }

    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestWaitSeconds, what: what);

    static bool IsResultOpen => TransitionCanvasManager.Instance.IsResultPanelVisible();
}
