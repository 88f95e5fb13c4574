using System.Runtime;
using System.Text.Json;
using Engine;

/// <summary>
/// Whole runs with everything in them: each stage, each hero, cards, curses, blessings, shops, chests and bosses, and a
/// game that is closed in the middle of some. The hero is as strong for his stage as a newcomer for the first, and now
/// and then he doesn't look. Whoever falls gets up again, so that each run sees its boss; it counts as ended where he
/// fell first.
/// </summary>
static class WholeRuns
{
    const double LongestRoomSeconds = 240,
        LongestWaitSeconds = 60;
    const int RunsOfOneGame = 8,
        MostFalls = 15,
        Gold = 5,
        Keys = 3,
        Pickaxes = 10,
        BlessingsOfCamp = 2,
        BlessingsOfFloors = 4;

    /// <summary>
    /// So many times the recommended power a newcomer has on the first stage, and so everybody has it on his own.
    /// </summary>
    const float Strength = 1.35f;

    static readonly PlayerType[] _heroes = [.. Enum.GetValues<PlayerType>().Where(HeroRecords.IsHero)];

    /// <param name="only">Chapter and difficulty, as far as they matter.</param>
    /// <param name="bosses">All floors before his are passed by.</param>
    [Trial(
        "--whole-runs",
        "lets a bot play them with everything in them, stage by stage and hero by hero, and tells where they end; "
            + "only \"main_001 Normal\", or only the bosses' floors"
    )]
    public static int Play(int runs = 1, int seed = 1, string? only = null, bool bosses = false, float seeds = -1)
    {
        var (chance, files, times) = (new Random(seed), new ForgetfulFiles(), new Spread());
        var floors = new SortedDictionary<(string Stage, int Floor), Figures>();
        var (heroes, layouts) = (
            new SortedDictionary<string, Figures>(StringComparer.Ordinal),
            new SortedDictionary<string, Figures>(StringComparer.Ordinal)
        );
        var (blessings, gains, curses, met, noted) = (
            new Tally(),
            new Tally(),
            new Tally(),
            new Tally(),
            new HashSet<string>()
        );
        var megabytes = new List<double>();
        var wrong = new List<string>();
        int closed = 0,
            finished = 0,
            slow = 0,
            laid = 0,
            bought = 0;
        GameDriver? driver = null;
        Content? content = null;
        GameManager game = null;
        bool isCleared = false;
        CampaignStageRoute[] stages = [];
        for (int run = 0; run < runs; run++)
        {
            string where = $"run {seed}/{run}";
            try
            {
                if (driver is null || run % RunsOfOneGame == 0)
                    Begin(isNew: true, seed + run);
                CampaignStageRoute route = stages[(run * 7 + seed) % stages.Length];
                PlayerType hero = _heroes[(run + run / _heroes.Length + seed) % _heroes.Length];
                where += $" ({route.chapterId} {route.difficulty} {route.stageIndex + 1}, {hero})";
                PlayRun(route, hero, where);
            }
            catch (Exception problem)
            {
                wrong.Add($"{where}: {(problem is TimeoutException ? problem.Message : problem)}");
                Console.Error.WriteLine(wrong[^1]);
                Leave();
            }
            TakeErrors(where);
            megabytes.Add(Math.Round(GC.GetTotalMemory(forceFullCollection: true) / 1e6, 1));
        }
        if (content is null)
            throw new ArgumentException("No run was played.");
        IEnumerable<string> never = content
            .All<Bless>()
            .Where(one => !blessings.ContainsKey(one.Name))
            .Select(one => one.Name);
        Leave();
        var all = floors
            .GroupBy(one => one.Key.Floor)
            .ToDictionary(group => group.Key + 1, group => Figures.Sum(group.Select(one => one.Value)));
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    runs,
                    seed,
                    finished,
                    closed,
                    laid,
                    bought,
                    wrong = wrong.Count,
                    floors = all,
                    stages = floors
                        .GroupBy(one => one.Key.Stage)
                        .ToDictionary(
                            group => group.Key,
                            group => group.ToDictionary(one => one.Key.Floor + 1, one => one.Value)
                        ),
                    heroes,
                    rooms = layouts,
                    roomsNeverSeen = content
                        .All<RoomDatabase>()
                        .SelectMany(one => one.allRooms)
                        .Select(one => one.PrefabNameForSave)
                        .Where(name => !layouts.ContainsKey(name))
                        .Distinct(),
                    blessings,
                    blessingsNeverSeen = never,
                    gains,
                    curses,
                    bosses = met,
                    gainsNeverSeen = content
                        .All<KarmaPositiveEffect>()
                        .Where(one => !one.isRetired && !gains.ContainsKey(one.EffectId))
                        .Select(one => one.EffectId),
                    cursesNeverSeen = content
                        .All<KarmaNegativeEffect>()
                        .Where(one => !curses.ContainsKey(one.EffectId))
                        .Select(one => one.EffectId),
                    stepMilliseconds = new
                    {
                        median = times.At(0.5),
                        of99In100 = times.At(0.99),
                        most = times.Most,
                        over16 = slow,
                    },
                    megabytes,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;

        void Begin(bool isNew, int number)
        {
            Leave();
            if (isNew)
                files = new();
            driver = GameDriver.Start("1.Game", seed: number, files: files);
            (content, game) = (driver.Content, driver.Find<GameManager>());
            driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false }, (float)LongestWaitSeconds);
            game.StageCleared += () => isCleared = true;
            stages =
            [
                .. Stages
                    .Routes(driver.Find<StageManager>().CampaignCatalog)
                    .Where(route =>
                        only is null
                        || $"{route.chapterId} {route.difficulty}".Contains(only, StringComparison.OrdinalIgnoreCase)
                    ),
            ];
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            // Somebody who has played for a while. Others know only what everybody begins with.
            if (isNew && number / RunsOfOneGame % 4 > 0)
                save.Server.unlockedBlessingItemIds = [.. driver.Content.All<Bless>().Select(one => one.itemID)];
        }

        void Leave()
        {
            if (driver is null)
                return;
            TakeErrors("closing");
            driver.Dispose();
            driver = null;
        }

        void TakeErrors(string where)
        {
            if (driver is null)
                return;
            foreach (string error in driver.Log.Errors)
            {
                wrong.Add($"{where}: {error}");
                Console.Error.WriteLine(wrong[^1]);
            }
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
        }

        void PlayRun(CampaignStageRoute route, PlayerType hero, string where)
        {
            (isCleared, bool hasBegun, bool mayClose) = (false, false, chance.Next(4) == 0);
            ServerAuthorityData upgrades = driver.Find<SaveLoadDataManager>().Server;
            upgrades.astraAttackLevel = upgrades.astraHpLevel = (int)
                MathF.Round(Math.Max(0, seeds) * (route.stageIndex + 1));
            game.TryChangePlayer(hero, -1);
            driver
                .Find<TransitionCanvasManager>()
                .TransitionOnly(() =>
                {
                    StageEntry.Begin(route);
                    hasBegun = true;
                });
            Until(() => hasBegun && game.CurrentRoomPhase != GameManager.RoomPhase.None, "the first room");
            // As whoever comes out of the camp, where an altar and Hazel's counter wait.
            SaveLoadDataManager.InventoryRuntime purse = driver.Find<SaveLoadDataManager>().Runtime.inventory;
            (purse.gold, purse.keys, purse.pickaxes) = (Gold, Keys, Pickaxes);
            for (int gift = 0; gift < BlessingsOfCamp + (bosses ? BlessingsOfFloors : 0); gift++)
                WonBlessing.Lay(driver, chance);
            double begun = driver.Game.Clock.RealTime;
            var visitor = new Visitor(driver, chance);
            RoomController? known = null;
            (int falls, bool isNew, float ownAttack) = (0, true, 0);
            string stage = driver.Find<SaveLoadDataManager>().CurrentStage.ToString();
            Figures ofHero = Known(heroes, hero.ToString());
            while (bosses && !game.IsCurrentFloorFinalContentFloor())
            {
                RoomController left = game.CurrentRoom;
                game.MoveToNextFloor();
                Until(
                    () =>
                        game.CurrentRoom != left
                        && game is { onTransition: false, CurrentRoomPhase: not GameManager.RoomPhase.None },
                    "the next floor"
                );
            }
            while (!isCleared && falls < MostFalls)
            {
                RoomController room = game.CurrentRoom;
                if (known == room)
                    throw new TimeoutException("the same room again");
                known = room;
                int floor = driver.Find<SaveLoadDataManager>().CurrentFloorInStage;
                bool isBeside = (int)room.roomData.roomType is >= 300 and < 400;
                string layout = isBeside ? room.roomData.roomType.ToString() : room.roomData.PrefabName ?? "?";
                Player player = Strengthen(isNew);
                isNew = false;
                if (mayClose && chance.Next(8) == 0)
                {
                    mayClose = false;
                    driver.Run((float)chance.NextDouble() * 4);
                    if (
                        game.ActivePlayer is { IsDie: false, CurrentHp: > 0 }
                        && UIManager.Instance.CurrentOpenPopup is null
                        && !game.onTransition
                    )
                    {
                        CloseAndGoOn(where);
                        closed++;
                        visitor = new(driver, chance);
                        known = room = game.CurrentRoom;
                        player = Strengthen(isNew: false);
                    }
                }
                if (ownAttack == 0)
                    ownAttack = player.AttackDamage;
                Figures figures = isBeside ? new() : Known(floors, (stage, floor));
                if (room.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault() is { } boss)
                    met.Add(boss.enemyType.ToString());
                (int before, double entered) = (falls, driver.Game.Clock.RealTime);
                Cross(
                    room,
                    player,
                    visitor,
                    figures,
                    ref falls,
                    $"{room.roomData?.PrefabName} on floor {floor + 1} of {stage}"
                );
                figures.Entered++;
                figures.Growth += player.AttackDamage / ownAttack;
                if (falls > before)
                    figures.FellIn++;
                if (before == 0 && !isBeside)
                    figures.Reached++;
                if (before == 0 && falls > 0)
                {
                    figures.Ended++;
                    ofHero.Ended++;
                }
                foreach (Figures others in new[] { ofHero, Known(layouts, layout) })
                    (others.Entered, others.Falls, others.FellIn, others.Seconds) = (
                        others.Entered + 1,
                        others.Falls + falls - before,
                        others.FellIn + (falls > before ? 1 : 0),
                        others.Seconds + driver.Game.Clock.RealTime - entered
                    );
                Note();
            }
            laid += visitor.Laid;
            bought += visitor.Bought;
            if (isCleared)
                finished++;
            Console.Error.WriteLine(
                $"{where}: {stage}, {(isCleared ? "finished" : "given up")} with {falls} falls after "
                    + $"{driver.Game.Clock.RealTime - begun:F0} s"
            );
            // The question is still open, or both have fallen.
            if (!isCleared || game.ActivePlayer is not { CurrentHp: > 0 })
                Leave();
        }

        Player Strengthen(bool isNew)
        {
            if (game.ActivePlayer is not { AttributeSystem: { } stats, HealthSystem: { } health } hero)
                throw new InvalidOperationException("Nobody plays.");
            double part = health.CurrentHp / (double)Math.Max(1, health.MaxHp);
            stats.RemoveAllModifiersFromSource(typeof(WholeRuns));
            StageSetting? setting = driver.Find<StageManager>().GetSettingOfRun();
            float more =
                seeds >= 0
                    ? 0
                    : MathF.Max(
                        0,
                        Strength
                            * driver.Find<StageManager>().CampaignCatalog.CalculateRecommendedCombatPower(setting)
                            / MathF.Max(1, stats.GetCombatPower())
                            - 1
                    );
            foreach (StatType stat in new[] { StatType.Attack, StatType.Hp })
                stats.AddModifier(stat, new(more, ModifierType.Percent, typeof(WholeRuns), StatModifierLayer.Etc));
            stats.ForceRecalculate();
            if (isNew)
                health.RestoreFullHealth();
            else
                health.SetCurrentHealth(Math.Max(1, (int)(part * health.MaxHp)), health.CurrentShield, 0);
            return hero;
        }

        void CloseAndGoOn(string where)
        {
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            (string run, int floor) = (save.ActiveRun.runId, save.CurrentFloorInStage);
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
            driver.FinishSaving();
            Begin(isNew: false, chance.Next());
            Until(() => Popups.Get<ContinuePopup>().IsOpen, "the question whether the run goes on");
            driver.Run(0.5f);
            driver.Click(Popups.Get<ContinuePopup>().confirmButton);
            Until(
                () =>
                    game.CurrentState == GameManager.GameState.InRun
                    && !game.onTransition
                    && game.CurrentRoomPhase != GameManager.RoomPhase.None,
                "the room that was closed"
            );
            save = driver.Find<SaveLoadDataManager>();
            if (save.ActiveRun.runId != run || save.CurrentFloorInStage != floor)
                wrong.Add(
                    $"{where}: {run} on floor {floor} goes on as {save.ActiveRun.runId} on floor "
                        + $"{save.CurrentFloorInStage}"
                );
        }

        void Cross(RoomController room, Player hero, Visitor visitor, Figures figures, ref int falls, string where)
        {
            var crossing = new Crossing(driver, room, hero, visitor, chance, () => chance.Next(8) > 0);
            (double start, int health, double lost, bool isHelped) = (
                driver.Game.Clock.RealTime,
                hero.CurrentHp,
                0,
                false
            );
            for (
                long step = 0;
                !isCleared && (game.CurrentRoom == room || game.CurrentRoomPhase == GameManager.RoomPhase.None);
                step++
            )
            {
                double now = driver.Game.Clock.RealTime;
                Step(where);
                int left = hero.CurrentHp;
                if (left < health)
                    lost += Math.Min(1, (health - left) / (double)Math.Max(1, hero.MaxHp));
                health = left;
                if (now > start + LongestRoomSeconds && !isHelped)
                {
                    isHelped = true;
                    figures.Stuck++;
                    wrong.Add(
                        $"{where}: after {LongestRoomSeconds} s the hero on {hero.ThisGrid} is "
                            + (room.IsCleared ? "still in a clear room" : $"not done with {RoomFights.FoesLeft(room)}")
                            + $", {hero.playerType}, popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, "
                            + $"state={hero.CurrentState}"
                    );
                    Console.Error.WriteLine(wrong[^1]);
                    room.KillAllEnemies();
                }
                if (now > start + LongestRoomSeconds * 1.5)
                    throw new TimeoutException(
                        $"{where}: no way out, hero on {hero.ThisGrid}, cleared={room.IsCleared}, "
                            + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, state={hero.CurrentState}, "
                            + $"paused={game.InGamePlayPauseCheck()}, stopped={game.onGameStop}, "
                            + $"transition={game.onTransition}, played={game.ActivePlayer == hero}, "
                            + $"hp={hero.CurrentHp}/{hero.MaxHp}, scale={driver.Game.Clock.Scale}"
                    );
                if (PopupCanvasManager.Instance is { IsRevivalOffered: true })
                {
                    crossing.Fighter.LetGo();
                    driver.Run(0.5f);
                    falls++;
                    figures.Falls++;
                    if (falls >= MostFalls)
                        break;
                    Popups.Get<ResurrectPopupUI>().Close();
                    hero.Resurrect((int)hero.MaxHp, 2);
                    hero.ResurrectionAvailable = true;
                    Until(() => PopupCanvasManager.Instance is { IsRevivalOffered: false }, "the end of the question");
                    health = hero.CurrentHp;
                    continue;
                }
                if (TransitionCanvasManager.Instance.IsResultPanelVisible() == true)
                    throw new TimeoutException(
                        $"{where}: the hero fell and nobody asked him, falls={falls}, dead={hero.IsDie}"
                    );
                // In the game only once.
                hero.ResurrectionAvailable = true;
                crossing.Act(step);
            }
            crossing.Fighter.LetGo();
            figures.Seconds += driver.Game.Clock.RealTime - start;
            figures.Lost += lost;
            if (lost <= 0)
                figures.Unhurt++;
        }

        void Note()
        {
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            foreach (RoomMinimalSave record in save.Progress.rooms)
            foreach (
                int id in record
                    .altarBlessOffers.Select(offer => offer.blessing?.itemId ?? 0)
                    .Concat(record.chestBlessCommitItemIds)
                    .Concat(record.zerizShops.SelectMany(shop => shop.itemIds))
            )
                if (
                    DataManager.Instance.ItemDB.GetItemByID(id) is Bless bless
                    && noted.Add($"{save.ActiveRun.runId} {record.floorIndex} {id}")
                )
                    blessings.Add(bless.Name);
            foreach (KarmaOfferSnapshotData offer in save.ActiveRun.karmaOfferSnapshots)
                if (noted.Add($"{save.ActiveRun.runId} {offer.offerKey}"))
                    foreach (KarmaOfferCardSnapshotData card in offer.cards)
                    {
                        gains.Add(card.positiveEffectId);
                        curses.Add(card.negativeEffectId);
                        if (DataManager.Instance.ItemDB.GetItemByID(card.rewardBlessItemId) is Bless bless)
                            blessings.Add(bless.Name);
                    }
        }

        void Until(Func<bool> happened, string where)
        {
            for (double latest = driver.Game.Clock.RealTime + LongestWaitSeconds; !happened(); Step(where))
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {where}, {game.CurrentState}, transition={game.onTransition}, "
                            + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                    );
        }

        void Step(string where)
        {
            bool isCovered = driver.Find<TransitionCanvasManager>().IsCovered;
            double start = WorkTime.Milliseconds;
            int collections = GC.CollectionCount(0);
            TimeSpan compiled = JitInfo.GetCompilationTime(currentThread: true);
            driver.Step();
            double worked = WorkTime.Milliseconds - start;
            if (isCovered)
                return;
            times.Add(worked);
            if (worked <= 16)
                return;
            slow++;
            Console.Error.WriteLine(
                $"{worked:F0} ms: {where}, {driver.Game.Clock.Time:F1}, gc={GC.CollectionCount(0) - collections}, "
                    + $"compiled={(JitInfo.GetCompilationTime(currentThread: true) - compiled).TotalMilliseconds:F0}, "
                    + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
            );
        }
    }

    static Figures Known<T>(SortedDictionary<T, Figures> all, T of)
        where T : notnull => all.TryGetValue(of, out Figures? known) ? known : all[of] = new();

    /// <summary>How often each came.</summary>
    sealed class Tally : SortedDictionary<string, int>
    {
        public void Add(string what) => this[what] = this.GetValueOrDefault(what) + 1;
    }

    sealed class Figures
    {
        /// <summary>By heroes who have not fallen before.</summary>
        public int Reached { get; set; }

        /// <summary>Those who fell here first.</summary>
        public int Ended { get; set; }

        public int Entered { get; set; }
        public int Falls { get; set; }

        /// <summary>Those who fell here at least once.</summary>
        public int FellIn { get; set; }
        public int Unhurt { get; set; }
        public int Stuck { get; set; }
        public double Seconds { get; set; }

        /// <summary>So many times his first attack the hero had.</summary>
        public double Growth { get; set; }

        /// <summary>In whole health bars.</summary>
        public double Lost { get; set; }

        public static Figures Sum(IEnumerable<Figures> all)
        {
            var sum = new Figures();
            foreach (Figures one in all)
                (
                    sum.Reached,
                    sum.Ended,
                    sum.Entered,
                    sum.Falls,
                    sum.FellIn,
                    sum.Unhurt,
                    sum.Stuck,
                    sum.Seconds,
                    sum.Growth,
                    sum.Lost
                ) = (
                    sum.Reached + one.Reached,
                    sum.Ended + one.Ended,
                    sum.Entered + one.Entered,
                    sum.Falls + one.Falls,
                    sum.FellIn + one.FellIn,
                    sum.Unhurt + one.Unhurt,
                    sum.Stuck + one.Stuck,
                    Math.Round(sum.Seconds + one.Seconds, 1),
                    Math.Round(sum.Growth + one.Growth, 1),
                    Math.Round(sum.Lost + one.Lost, 2)
                );
            return sum;
        }
    }
}
