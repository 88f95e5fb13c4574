using Engine;

/// <summary>
/// New accounts play their first runs, one after another, until one has felled the boss: the hero is as strong as the
/// game makes him, visits what he finds, and spends at home what he brought. A careless bot only strikes, a careful one
/// seldom forgets to look.
/// </summary>
sealed class FirstHours(int accounts, int runs, int seed, bool careless, bool day)
{
    const float LongestRoomSeconds = 240,
        LongestWaitSeconds = 120;

    /// <summary>So many of a hundred seconds the careful one looks where he stands.</summary>
    const int Looking = 90;

    /// <summary>Reached by whoever has felled the boss of the tenth.</summary>
    const int AfterLastFloor = 11;

    readonly bool _isCareful = !careless;
    readonly SortedDictionary<int, Figures> _floors = [];
    readonly List<Row> _rows = [];
    readonly SortedDictionary<string, int> _fellers = new(StringComparer.Ordinal);
    readonly List<Chests> _chests = [];
    readonly Findings _wrong = new();
    int _number;
    Random _chance;
    WallClock _wall;
    GameDriver _driver;
    GameManager _game;
    SaveLoadDataManager _save;
    Shopper _shopper;
    CampWalk _walk;
    bool _isCleared;

    /// <summary>Who struck him last.</summary>
    string _feller;

    /// <summary>Of the hero, in this room.</summary>
    int _blows;
    double _damage;

    [Trial(
        "--first-hours",
        "lets new accounts play up to that many runs until one has won, and tells floor by floor how strong the "
            + "hero is, what he meets and who fells him; with day they stop for nothing but the chest of the daily "
            + "quests, and tell how long it took"
    )]
    public static int Play(int accounts = 1, int runs = 1, int seed = 1, bool careless = false, bool day = false) =>
        new FirstHours(accounts, runs, seed, careless, day).Try();

    int Try()
    {
        var reached = new List<List<int>>();
        for (int account = 0; account < accounts; account++)
        {
            var best = new List<int>();
            reached.Add(best);
            try
            {
                PlayAccount(seed + account, best);
            }
            catch (Exception problem)
            {
                _wrong.Add($"account {seed + account}: {(problem is TimeoutException ? problem.Message : problem)}");
            }
        }
        Trials.Tell(
            new
            {
                accounts,
                runs,
                seed,
                isCareful = _isCareful,
                wrong = _wrong.Count,
                reached,
                fellers = _fellers,
                chests = _chests,
                floors = _floors,
                rows = _rows,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    void PlayAccount(int number, List<int> best)
    {
        _number = number;
        _chance = new Random(_number);
        _wall = new WallClock();
        using GameDriver driver = _driver = GameDriver.Start("1.Game", seed: _number, wallClock: _wall);
        _wall.Follow(_driver.Game);
        _game = _driver.Find<GameManager>();
        _save = _driver.Find<SaveLoadDataManager>();
        _shopper = new Shopper(_driver, _chance) { IsSensible = true };
        _walk = new CampWalk(_driver, _chance);
        _driver.SignIn();
        Until(static () => Whereabouts.IsInCamp, "the start");
        _isCleared = false;
        for (int run = 0; run < runs && !_isCleared; run++)
        {
            if (!day)
                Eat();
            Until(() => _shopper.Step() && _walk.GoToLobby(), "the way into the camp");
            if (day && TakeQuests())
                return;
            var row = new Row { Account = _number, Run = run + 1 };
            _rows.Add(row);
            SetOut(row);
            Fight(row);
            best.Add(_isCleared ? AfterLastFloor : row.Floor);
            Until(GoHome, "the way home");
            _wrong.TakeErrors(_driver, $"account {_number}, run {run + 1}");
            // A day goes on after a victory.
            if (day)
                _isCleared = false;
        }
    }

    void Eat()
    {
        _wall.Now += TimeSpan.FromHours(5);
        Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
        Until(() => fed.IsCompleted, "the meal");
    }

    void SetOut(Row row)
    {
        _walk.VisitAltars();
        Until(() => _shopper.Step() && _walk.GoToGate(), "the way to the gate");
        _driver.Run(0.5f);
        double start = _driver.Game.Clock.RealTime;
        _walk.SetOut();
        Until(static () => Whereabouts.IsInRun, "the way into the run");
        Until(() => !_game.InGamePlayPauseCheck(), "the first key that counts");
        row.DarkSeconds = Math.Round(_driver.Game.Clock.RealTime - start, 2);
    }

    /// <returns>Whether the chest is open.</returns>
    bool TakeQuests()
    {
        _walk.TakeQuests();
        DailyQuestManager quests = _driver.Find<DailyQuestManager>();
        _chests.Add(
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

    void Fight(Row row)
    {
        var visitor = new Visitor(_driver, _chance) { IsSensible = true };
        Player? known = null;
        _feller = "?";
        while (_game.CurrentState == GameManager.GameState.InRun && !IsResultOpen && !_isCleared)
        {
            Player hero = _game.ActivePlayer;
            if (known != hero && hero is { HealthSystem: var life, AttackSystem: var attacks })
            {
                life.OnDamaged += hit => _feller = NameOf(hit);
                attacks.onNormalAttackHit += (_, hit) => (_blows, _damage) = (_blows + 1, _damage + hit.DamageAmount);
            }
            known = hero;
            Cross(_game.CurrentRoom, hero, visitor, row);
        }
        row.IsWon = _isCleared;
    }

    static string NameOf(DamageInfo hit) =>
        hit.IsFromTrap ? "a trap"
        : hit.Attacker?.Get<Enemy>() is { } foe ? foe.enemyType.ToString()
        : hit.AttackData is { } attack ? attack.ToString()
        : "?";

    void Cross(RoomController room, Player hero, Visitor visitor, Row row)
    {
        int floor = row.Floor = _save.CurrentFloorInStage + 1;
        if (!_floors.TryGetValue(floor, out Figures? figures))
            _floors[floor] = figures = new();
        Count(figures, room, hero);
        if (room.Object.GetInChildren<Npc_Zeriz>() is not null)
            (figures.Shops, row.Shops) = (figures.Shops + 1, row.Shops + 1);
        (double start, int laid, int bought) = (_driver.Game.Clock.RealTime, visitor.Laid, visitor.Bought);
        (_blows, _damage) = (0, 0);
        (int earned, int spent) = Walk(room, hero, visitor, figures);
        _isCleared = IsResultOpen && hero is { IsDie: false, CurrentHp: > 0 };
        if (IsResultOpen && !_isCleared)
        {
            figures.Fell++;
            row.Feller = _feller;
            _fellers[$"{floor:00} {_feller}"] = _fellers.GetValueOrDefault($"{floor:00} {_feller}") + 1;
        }
        double seconds = _driver.Game.Clock.RealTime - start;
        (figures.Seconds, row.Seconds) = (figures.Seconds + seconds, row.Seconds + seconds);
        (figures.Earned, row.Earned) = (figures.Earned + earned, row.Earned + earned);
        (figures.Spent, row.Spent) = (figures.Spent + spent, row.Spent + spent);
        (laid, bought) = (visitor.Laid - laid, visitor.Bought - bought);
        (figures.Laid, row.Laid) = (figures.Laid + laid, row.Laid + laid);
        (figures.Bought, row.Bought) = (figures.Bought + bought, row.Bought + bought);
        (figures.Blows, figures.Damage) = (figures.Blows + _blows, figures.Damage + _damage);
        row.Attack = hero.AttributeSystem.GetCalculateStat(StatType.Attack);
    }

    /// <summary>What waits in the room, and who comes in.</summary>
    static void Count(Figures figures, RoomController room, Player hero)
    {
        if ((int)room.roomData.roomType is >= 300 and < 400)
        {
            figures.SideRooms++;
            return;
        }
        figures.Entered++;
        figures.Attack += hero.AttributeSystem.GetCalculateStat(StatType.Attack);
        figures.MaxHealth += hero.MaxHp;
        figures.Health += hero.CurrentHp / (double)Math.Max(1, hero.MaxHp);
        figures.Foes += room.SpawnedEnemies.Count;
        figures.Kinds += room.SpawnedEnemies.Select(foe => foe.enemyType).Distinct().Count();
        if (room.Object.GetInChildren<BlessingAltarController>(alsoInactive: true) is not null)
            figures.Altars++;
        if (room.Object.GetInChildren<Chest>(alsoInactive: true) is not null)
            figures.Chests++;
    }

    /// <summary>To the next room, or to the end of the run. The gold that he got and gave on the way.</summary>
    (int Earned, int Spent) Walk(RoomController room, Player hero, Visitor visitor, Figures figures)
    {
        var crossing = new Crossing(_driver, room, hero, visitor, _chance, () =>
            _isCareful && _chance.Next(100) < Looking
        );
        double start = _driver.Game.Clock.RealTime;
        (int health, int purse, int cards) = (hero.CurrentHp, Gold, CardsOffered);
        (int earned, int spent, int offered, bool isHelped) = (0, 0, cards, false);
        for (int step = 0; IsIn(room); step++)
        {
            double seconds = _driver.Game.Clock.RealTime - start;
            _driver.Step();
            (earned, spent, purse) = (earned + Math.Max(0, Gold - purse), spent + Math.Max(0, purse - Gold), Gold);
            // The result forgets them.
            offered = Math.Max(offered, CardsOffered);
            figures.Lost += Math.Clamp((health - hero.CurrentHp) / (double)Math.Max(1, hero.MaxHp), 0, 1);
            health = hero.CurrentHp;
            if (seconds > LongestRoomSeconds && !isHelped)
            {
                isHelped = true;
                figures.Stuck++;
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
        figures.Cards += offered - cards;
        return (earned, spent);
    }

    int Gold => _driver.Find<ItemManager>().Gold;
    int CardsOffered => _save.ActiveRun.karmaOfferSnapshots.Count;

    /// <summary>Or on the way out of it.</summary>
    bool IsIn(RoomController room) =>
        !_isCleared
        && !IsResultOpen
        && (_game.CurrentRoom == room || _game.CurrentRoomPhase == GameManager.RoomPhase.None);

    bool GoHome()
    {
        Results.Read(_driver);
        return Whereabouts.IsHome;
    }

    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestWaitSeconds, what: what);

    static bool IsResultOpen => TransitionCanvasManager.Instance.IsResultPanelVisible();

    /// <summary>A look at the daily quests between two runs.</summary>
    /// <param name="Minutes">Since the account began.</param>
    sealed record Chests(int Account, bool IsOpen, double Minutes, int Gems, int Satiety, string Quests);

    /// <summary>Of all visits to one floor.</summary>
    sealed class Figures
    {
        public int Entered { get; set; }
        public int Fell { get; set; }
        public int Stuck { get; set; }
        public double Seconds { get; set; }
        public double Attack { get; set; }
        public double MaxHealth { get; set; }

        /// <summary>Plain ones that hit, critical or not, and what they did together.</summary>
        public int Blows { get; set; }
        public double Damage { get; set; }

        /// <summary>Parts of it that he came with, and lost here.</summary>
        public double Health { get; set; }
        public double Lost { get; set; }
        public int Foes { get; set; }
        public int Kinds { get; set; }
        public int Altars { get; set; }
        public int Chests { get; set; }
        public int Cards { get; set; }
        public int SideRooms { get; set; }
        public int Shops { get; set; }
        public int Laid { get; set; }
        public int Bought { get; set; }
        public int Earned { get; set; }
        public int Spent { get; set; }
    }

    sealed class Row
    {
        public int Account { get; set; }
        public int Run { get; set; }
        public int Floor { get; set; }
        public bool IsWon { get; set; }
        public string Feller { get; set; } = "";

        /// <summary>From "Set out" to the first key that counts.</summary>
        public double DarkSeconds { get; set; }
        public double Seconds { get; set; }
        public double Attack { get; set; }
        public int Laid { get; set; }
        public int Shops { get; set; }
        public int Bought { get; set; }
        public int Earned { get; set; }
        public int Spent { get; set; }
    }
}
