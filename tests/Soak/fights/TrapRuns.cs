using Engine;

/// <summary>
/// Puts a hero who never strikes into each room with traps, together with a foe who can't die. He must survive if he
/// dodges, and die if he doesn't. Then he only walks through the room, at his usual pace, and traps may hardly hit him.
/// Also measures what fifty traps cost.
/// </summary>
static class TrapRuns
{
    const string Foe = "dark-skeleton",
        Onlooker = "sparring-foe";

    /// <summary>Whoever walks is hit no more often than that, in seconds.</summary>
    const int SecondsBetweenHits = 30;
    const int Floor = 10,
        Traps = 50,
        WarmUpSeconds = 10,
        Size = 13;

    /// <param name="seconds">How long a dodging hero must survive. One who stands still must die earlier.</param>
    [Trial(
        "--traps",
        "lets a hero only dodge, only stand and only walk in each room with traps, and measures what fifty traps cost"
    )]
    public static int Run(int seconds = 90)
    {
        string[] layouts;
        using (GameDriver driver = GameDriver.Start())
            layouts =
            [
                .. driver.Find<DataManager>().RoomDB.allRooms.Where(HasTraps).Select(room => room.PrefabNameForSave),
            ];
        var rooms = layouts
            .Select(layout => new
            {
                layout,
                dodging = Play(layout, seconds, dodges: true),
                standing = Play(layout, seconds, dodges: false),
                walking = Walk(layout, seconds),
            })
            .ToArray();
        StepTimes with = Measure(seconds, Traps);
        StepTimes without = Measure(seconds, 0);
        Trials.Tell(
            new
            {
                rooms,
                traps = Traps,
                with,
                without,
                milliseconds = with.Median - without.Median,
            }
        );
        return
            rooms.All(room => room is { dodging.Lives: true, standing.Lives: false })
            && rooms.All(room => room.walking.Hits <= seconds / SecondsBetweenHits)
            && with.Bytes == without.Bytes
            ? 0
            : 1;
    }

    static bool HasTraps(RoomPrefabEntry room)
    {
        if (
            room.roomType is not (RoomType.CombatNoSecret or RoomType.CombatWithSecret)
            || room.prefab?.Get<RoomPlan>() is not { } plan
        )
            return false;
        return Enumerable
            .Range(0, plan.Columns * plan.Rows)
            .Any(i =>
                plan.TilesAt(i % plan.Columns, i / plan.Columns)
                    .Any(tile =>
                        tile.Get<Trap>() is not null
                        || tile.Get<TrapLauncher>() is not null
                        || tile.Get<TrapSaw>() is not null
                    )
            );
    }

    /// <summary>Leads an ordinary hand to all the places where foes would stand, one after the other.</summary>
    static Walks Walk(string layout, int seconds)
    {
        using GameDriver driver = GameDriver.Start();
        (RoomController room, Player hero, Grid[] places) = Enter(driver, layout, Onlooker);
        // He keeps the traps awake, but nobody meets him.
        room.SpawnedEnemies[0].GridClear();
        FoeDuels.Strengthen(hero);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        var hits = new Dictionary<string, int>();
        hero.HealthSystem.OnDamaged += hit =>
        {
            string by = hit.Attacker?.Name ?? "the ground";
            hits[by] = hits.GetValueOrDefault(by) + 1;
        };
        var watch = new WarningWatch(driver, hero);
        var hand = new Duelist(driver, watch, isCareful: true);
        int reached = 0;
        for (double end = driver.Game.Clock.RealTime + seconds; driver.Game.Clock.RealTime < end; )
        {
            hand.Goal = places[reached % places.Length];
            if (hero.ThisGrid == hand.Goal)
                reached++;
            driver.Step();
            watch.Step();
            hand.Step();
        }
        return new(reached, hits.Values.Sum(), hits);
    }

    static Life Play(string layout, int seconds, bool dodges)
    {
        using GameDriver driver = GameDriver.Start();
        (RoomController room, Player hero, _) = Enter(driver, layout, Foe);

        int hits = 0;
        HealthSystem health = hero.HealthSystem;
        health.OnDamaged += _ => hits++;
        var watch = new WarningWatch(driver, hero);
        var bot = new Dodger(driver, watch);
        double start = driver.Game.Clock.RealTime;
        while (!hero.IsDie && driver.Game.Clock.RealTime < start + seconds)
        {
            driver.Step();
            watch.Step();
            if (dodges)
                bot.Step();
        }
        return new(
            !hero.IsDie,
            Math.Round(driver.Game.Clock.RealTime - start, 1),
            hits,
            Math.Round(Math.Max(0, health.CurrentHp) / (double)health.MaxHp, 2),
            watch.Hits
        );
    }

    /// <summary>
    /// Makes the room with a single foe, who can't die. Returns it with the hero and the places of its usual foes.
    /// </summary>
    static (RoomController Room, Player Hero, Grid[] Places) Enter(GameDriver driver, string layout, string only)
    {
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        GameManager game = driver.Find<GameManager>();
        game.SetState(GameManager.GameState.InRun);
        StageManager stages = driver.Find<StageManager>();
        RoomPrefabEntry entry = driver.Find<DataManager>().RoomDB.GetEntryByPrefabName(layout);
        // There are no traps on the first floors.
        stages.LayRun(new StageData(1, [.. Enumerable.Repeat(entry.roomType, Floor)], 1));
        RoomController room = RoomController.Build(stages.GetRoom(Floor - 1), entry, StageType.Prison);
        CharacterSpawnData place = room.GetPlayerSpawnData(0);
        Grid[] places = [.. room.EnemySpawnDatas.Select(spawn => driver[(int)spawn.SpawnPos.X, (int)spawn.SpawnPos.Y])];
        room.EnemySpawnDatas.Clear();
        SceneObject foe = Pool.GetIn(driver.Content.Get<Template>(only), room.Object);
        foe.Position = new(places[0].x, places[0].y);
        Player hero = driver.Put<Player>("warrior", (int)place.SpawnPos.X, (int)place.SpawnPos.Y);
        hero.ResurrectionAvailable = false;
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        foe.Get<HealthSystem>().SetCheatImmortal(true);
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        return (room, hero, places);
    }

    /// <summary>Measures steps with that many traps of all kinds around an invulnerable hero.</summary>
    static StepTimes Measure(int seconds, int traps)
    {
        string[] kinds =
        [
            "spikes",
            "late-spikes",
            "stone-mark",
            "jerry",
            "lava",
            "slime-pool",
            "ice",
            "arrow-trap",
            "saw",
        ];
        using GameDriver driver = GameDriver.Start("ground").LayFloor(Size, Size);
        Player hero = driver.Put<Player>("warrior", 0, 0);
        hero.HealthSystem.SetCheatImmortal(true);
        // Each sound leaves a hundred bytes of garbage, whatever plays it.
        driver.Find<SoundManager>().SetSFXMute(true);
        RoomController room = TrapDuels.BeginFight(driver);
        room.RegisterSpawnedEnemy(driver.Put<Enemy>(Onlooker, Size - 1, Size - 1), countTowardsClear: true);
        for (int i = 0; i < traps; i++)
        {
            Grid cell = driver[2 + i % 10, 2 + i / 10 * 2];
            TileResolver.InitializeGridComponents(
                driver.Content.Get<Template>(kinds[i % kinds.Length]).Copy(room.Object, new(cell.x, cell.y)),
                cell,
                room
            );
        }
        return StepTimes.Measure(driver.Game, seconds, WarmUpSeconds);
    }

    /// <param name="Ways">How many places he has reached.</param>
    sealed record Walks(int Ways, int Hits, Dictionary<string, int> By);

    sealed record Life(bool Lives, double Seconds, int Hits, double HealthLeft, Dictionary<string, int> By);
}
