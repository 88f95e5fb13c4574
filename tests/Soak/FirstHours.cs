using System.Text.Json;
using Engine;
using OutGame.Auth;

/// <summary>
/// New accounts play their first runs, one after another, until one has felled the boss: the hero is as strong as the
/// game makes him, visits what he finds, and spends at home what he brought. A careless bot only strikes, a careful one
/// seldom forgets to look.
/// </summary>
sealed class FirstHours(int accounts, int runs, int seed, bool careless, bool day)
{
    const double LongestRoomSeconds = 240,
        LongestWaitSeconds = 120,
        CampSeconds = 20;

    /// <summary>So many of a hundred seconds the careful one looks where he stands.</summary>
    const int Looking = 90;

    readonly bool _isCareful = !careless;
    readonly SortedDictionary<int, Figures> _floors = [];
    readonly List<Row> _rows = [];
    readonly SortedDictionary<string, int> _fellers = new(StringComparer.Ordinal);
    readonly List<Chests> _chests = [];
    int _wrong;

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
                _wrong++;
                Console.Error.WriteLine(
                    $"account {seed + account}: {(problem is TimeoutException ? problem.Message : problem)}"
                );
            }
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    accounts,
                    runs,
                    seed,
                    isCareful = _isCareful,
                    wrong = _wrong,
                    reached,
                    fellers = _fellers,
                    chests = _chests,
                    floors = _floors,
                    rows = _rows,
                }
            )
        );
        return _wrong == 0 ? 0 : 1;
    }

    void PlayAccount(int number, List<int> best)
    {
        var chance = new Random(number);
        var wall = new RestedClock();
        using GameDriver driver = GameDriver.Start("1.Game", seed: number, wallClock: wall);
        GameManager game = driver.Find<GameManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        var shopper = new Shopper(driver, chance) { IsSensible = true };
        driver.SignIn();
        Until(() => game is { CurrentState: GameManager.GameState.Camp, onTransition: false }, "the start");
        bool isCleared = false;
        Duelist? walk = null;
        for (int run = 0; run < runs && !isCleared; run++)
        {
            if (!day)
            {
                wall.Rest(TimeSpan.FromHours(5));
                Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
                Until(() => fed.IsCompleted, "the meal");
            }
            Until(EnterCamp, "the way into the camp");
            if (day && TakeQuests())
                return;
            VisitCamp();
            Until(WalkToGate, "the way to the gate");
            walk?.LetGo();
            driver.Run(0.5f);
            double setOut = driver.Game.Clock.RealTime;
            driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
            Until(
                () =>
                    game is { onTransition: false, CurrentState: GameManager.GameState.InRun }
                    && game.CurrentRoomPhase != GameManager.RoomPhase.None,
                "the way into the run"
            );
            Until(() => !game.InGamePlayPauseCheck(), "the first key that counts");
            var row = new Row
            {
                Account = number,
                Run = run + 1,
                DarkSeconds = Math.Round(driver.Game.Clock.RealTime - setOut, 2),
            };
            _rows.Add(row);
            Fight(row);
            best.Add(isCleared ? 11 : row.Floor);
            Until(GoHome, "the way home");
            foreach (string error in driver.Log.Errors)
                Console.Error.WriteLine($"account {number}, run {run + 1}: {error}");
            _wrong += driver.Log.Errors.Count;
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
            // A day goes on after a victory.
            if (day)
                isCleared = false;
        }

        // True once the chest is open.
        bool TakeQuests()
        {
            driver.Find<PopupCanvasManager>().OpenQuestPopup();
            driver.Run(2);
            if (driver.Find<DailyQuestUIController>() is { claimAllButton: { isPressable: true } all })
                driver.Click(all);
            driver.Run(2);
            UIManager.Instance.ForceCloseAll();
            driver.Run(1);
            DailyQuestManager quests = driver.Find<DailyQuestManager>();
            _chests.Add(
                new(
                    number,
                    quests.MilestoneClaimed,
                    Math.Round(driver.Game.Clock.RealTime / 60, 1),
                    driver.Find<UserCurrencyManager>().StarGem,
                    save.Server.satiety,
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

        void VisitCamp()
        {
            var visitor = new Visitor(driver, chance) { IsSensible = true };
            double latest = driver.Game.Clock.RealTime + CampSeconds;
            var walker = new Duelist(driver, new WarningWatch(driver, game.ActivePlayer), isCareful: false);
            for (int step = 0; driver.Game.Clock.RealTime < latest && game.CurrentRoom is { } room; step++, Step())
            {
                if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI)
                    UIManager.Instance.CurrentOpenPopup.Close();
                if (UIManager.Instance.CurrentOpenPopup is not null)
                {
                    walker.LetGo();
                    visitor.Answer();
                    continue;
                }
                if (game.InGamePlayPauseCheck())
                    continue;
                if (step % 30 == 0 && (walker.Goal = visitor.Goal(room, onlyAltars: true)) is null)
                    break;
                walker.Step();
            }
            walker.LetGo();
            driver.Run(0.5f);
        }

        void Fight(Row row)
        {
            var visitor = new Visitor(driver, chance) { IsSensible = true };
            string feller = "?";
            Player? known = null;
            (int blows, double damage) = (0, 0);
            Action<IDamageable?, DamageInfo> count = (_, hit) =>
                (blows, damage) = (blows + 1, damage + hit.DamageAmount);
            Action<DamageInfo> hear = hit =>
                feller =
                    hit.IsFromTrap ? "a trap"
                    : hit.Attacker?.Get<Enemy>() is { } foe ? foe.enemyType.ToString()
                    : hit.AttackData is { } attack ? attack.ToString()
                    : "?";
            while (game.CurrentState == GameManager.GameState.InRun && !IsResultOpen && !isCleared)
            {
                RoomController room = game.CurrentRoom;
                Player hero = game.ActivePlayer;
                if (known != hero && hero is { HealthSystem: { } life, AttackSystem: { } attacks })
                {
                    life.OnDamaged += hear;
                    attacks.onNormalAttackHit += count;
                }
                known = hero;
                int floor = save.CurrentFloorInStage + 1;
                bool isBeside = (int)room.roomData.roomType is >= 300 and < 400;
                if (!_floors.TryGetValue(floor, out Figures? figures))
                    _floors[floor] = figures = new();
                (double start, int health, int gold, int laid, int bought, int cards) = (
                    driver.Game.Clock.RealTime,
                    hero.CurrentHp,
                    driver.Find<ItemManager>().Gold,
                    visitor.Laid,
                    visitor.Bought,
                    save.ActiveRun.karmaOfferSnapshots.Count
                );
                row.Floor = floor;
                if (!isBeside)
                {
                    figures.Entered++;
                    figures.Attack += hero.AttributeSystem.GetCalculateStat(StatType.Attack);
                    figures.MaxHealth += hero.MaxHp;
                    figures.Health += health / (double)Math.Max(1, hero.MaxHp);
                    figures.Foes += room.SpawnedEnemies.Count;
                    figures.Kinds += room.SpawnedEnemies.Select(foe => foe.enemyType).Distinct().Count();
                    if (room.Object.GetInChildren<BlessingAltarController>(alsoInactive: true) is not null)
                        figures.Altars++;
                    if (room.Object.GetInChildren<Chest>(alsoInactive: true) is not null)
                        figures.Chests++;
                }
                else
                    figures.SideRooms++;
                if (room.Object.GetInChildren<Npc_Zeriz>() is not null)
                    (figures.Shops, row.Shops) = (figures.Shops + 1, row.Shops + 1);
                (int earned, int spent, int purse, int offered) = (0, 0, gold, cards);
                (blows, damage) = (0, 0);
                var crossing = new Crossing(driver, room, hero, visitor, chance, () =>
                    _isCareful && chance.Next(100) < Looking
                );
                bool isHelped = false;
                for (
                    int step = 0;
                    !isCleared
                        && !IsResultOpen
                        && (game.CurrentRoom == room || game.CurrentRoomPhase == GameManager.RoomPhase.None);
                    step++
                )
                {
                    double now = driver.Game.Clock.RealTime;
                    Step();
                    int held = driver.Find<ItemManager>().Gold;
                    if (held > purse)
                        earned += held - purse;
                    else
                        spent += purse - held;
                    purse = held;
                    // The result forgets them.
                    offered = Math.Max(offered, save.ActiveRun.karmaOfferSnapshots.Count);
                    if (hero.CurrentHp < health)
                        figures.Lost += Math.Min(1, (health - hero.CurrentHp) / (double)Math.Max(1, hero.MaxHp));
                    health = hero.CurrentHp;
                    if (now > start + LongestRoomSeconds && !isHelped)
                    {
                        isHelped = true;
                        figures.Stuck++;
                        room.KillAllEnemies();
                    }
                    if (now > start + LongestRoomSeconds * 1.5)
                        throw new TimeoutException(
                            $"{room.roomData.PrefabName} on floor {floor}: no way out, hero on "
                                + $"{hero.ThisGrid}, cleared={room.IsCleared}, "
                                + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                        );
                    if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
                    {
                        crossing.Fighter.LetGo();
                        driver.Click(question.GiveUpButton);
                        continue;
                    }
                    crossing.Act(step);
                }
                crossing.Fighter.LetGo();
                isCleared = IsResultOpen && hero is { IsDie: false, CurrentHp: > 0 };
                if (IsResultOpen && !isCleared)
                {
                    figures.Fell++;
                    row.Feller = feller;
                    _fellers[$"{floor:00} {feller}"] = _fellers.GetValueOrDefault($"{floor:00} {feller}") + 1;
                }
                figures.Seconds += driver.Game.Clock.RealTime - start;
                (figures.Earned, figures.Spent, row.Earned, row.Spent) = (
                    figures.Earned + earned,
                    figures.Spent + spent,
                    row.Earned + earned,
                    row.Spent + spent
                );
                (figures.Laid, figures.Bought, row.Laid, row.Bought) = (
                    figures.Laid + visitor.Laid - laid,
                    figures.Bought + visitor.Bought - bought,
                    row.Laid + visitor.Laid - laid,
                    row.Bought + visitor.Bought - bought
                );
                figures.Cards += offered - cards;
                (figures.Blows, figures.Damage) = (figures.Blows + blows, figures.Damage + damage);
                row.Attack = hero.AttributeSystem.GetCalculateStat(StatType.Attack);
                row.Seconds += driver.Game.Clock.RealTime - start;
            }
            row.IsWon = isCleared;
        }

        void WalkUp()
        {
            if (game.InGamePlayPauseCheck())
                return;
            driver.KeyDown(Key.W);
            Step();
            driver.KeyUp(Key.W);
        }

        bool EnterCamp()
        {
            if (!shopper.Step())
                return false;
            if (game.CurrentRoom?.roomData?.roomType == RoomType.Lobby)
                return !game.InGamePlayPauseCheck();
            WalkUp();
            return false;
        }

        bool WalkToGate()
        {
            if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI { IsOpen: true })
                return true;
            if (UIManager.Instance.CurrentOpenPopup is { } popup and not KarmaShopPopup)
                popup.Close();
            if (!shopper.Step() || game.InGamePlayPauseCheck())
                return false;
            if (
                game is { ActivePlayer: { } hero, CurrentRoom: { roomData.roomType: RoomType.Lobby } room }
                && room.Object.GetInChildren<StairGate>() is { ThisGrid: { } gate }
                && GridRepository.Instance.GetGridAt(gate.x, gate.y - 1) is { } before
                && hero.ThisGrid != before
            )
            {
                walk ??= new(driver, new WarningWatch(driver, hero), isCareful: false);
                walk.Goal = before;
                walk.Step();
            }
            else
            {
                walk?.LetGo();
                WalkUp();
            }
            return false;
        }

        bool GoHome()
        {
            walk = null;
            ResultPanel? result = driver.Find<TransitionCanvasManager>().resultPanel;
            foreach (Button? confirm in new[] { result?.victoryConfirmButton, result?.defeatConfirmButton })
                if (confirm is { Object.IsActive: true, isPressable: true })
                    driver.Click(confirm);
            return game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                && !driver.Find<TransitionCanvasManager>().IsCovered;
        }

        void Until(Func<bool> happened, string where)
        {
            for (double latest = driver.Game.Clock.RealTime + LongestWaitSeconds; !happened(); Step())
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {where}, hero on {game.ActivePlayer?.ThisGrid} in "
                            + $"{game.CurrentRoom?.roomData?.PrefabName}, {game.CurrentState}, "
                            + $"transition={game.onTransition}, popup="
                            + $"{UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                    );
        }

        void Step()
        {
            driver.Step();
            wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
        }
    }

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
