/*
 * Checks that the traps of a room can be dodged but not ignored, and what they cost. Run first
 * collects the names of the layouts with traps, then plays each twice through Play, once with a
 * Dodger and once without, every time in a fresh game. Measure afterwards times a bare floor with
 * and without traps. The exit code depends on who survives and on equal memory figures, while the
 * difference in milliseconds is just reported.
 */
using Engine;

/// <summary>
/// Puts a hero who never strikes into each room with traps, together with a foe who can't die. He must survive if he
/// dodges, and die if he doesn't. Also measures what fifty traps cost.
/// </summary>
static class TrapRuns
{
    const string Foe = "dark-skeleton";
    const int Traps = 50,
        WarmUpSeconds = 10,
        Size = 13;

    /// <param name="seconds">How long a dodging hero must survive. One who stands still must die earlier.</param>
    [Trial(
        "--traps",
        "lets a hero only dodge, and then only stand, in each room with traps, and measures what fifty traps cost"
    )]
    public static int Run(int seconds = 90)
    {
        // Names leave the first game and nothing else, since each later game looks up the entry in
        // its own database. The list is filled before that game is disposed.
        string[] layouts;
        using (GameDriver driver = GameDriver.Start())
            layouts =
            [
                .. driver.Find<DataManager>().RoomDB.allRooms.Where(HasTraps).Select(room => room.PrefabNameForSave),
            ];
        // The array makes the plays happen once, here. Without it, writing the figures and judging
        // them would each play all rooms again.
        var rooms = layouts
            .Select(layout => new
            {
                layout,
                dodging = Play(layout, seconds, dodges: true),
                standing = Play(layout, seconds, dodges: false),
            })
            .ToArray();
        // Both measurements differ in nothing but the number of traps, so the difference of their
        // medians is the cost of the traps.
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
        // A room fails if the dodger dies, but also if the standing hero lives, for then its traps
        // threaten nobody.
        return rooms.All(room => room is { dodging.Lives: true, standing.Lives: false }) && with.Bytes == without.Bytes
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
        // One number walks through the plan row by row: with 5 columns, 7 is column 2 in row 1.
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

    static Life Play(string layout, int seconds, bool dodges)
    {
        using GameDriver driver = GameDriver.Start();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        GameManager game = driver.Find<GameManager>();
        game.SetState(GameManager.GameState.InRun);
        StageManager stages = driver.Find<StageManager>();
        RoomPrefabEntry entry = driver.Find<DataManager>().RoomDB.GetEntryByPrefabName(layout);
        // The run consists of this single room, which is why room 0 is fetched below.
        stages.LayRun(new StageData(1, [entry.roomType], 1));
        RoomController room = RoomController.Build(stages.GetRoom(0), entry, StageType.Prison);
        // The foe's place must be read before the list is cleared. The layout needs at least one
        // place for an enemy.
        CharacterSpawnData place = room.GetPlayerSpawnData(0),
            far = room.EnemySpawnDatas[0];
        // Emptied before the hero enters, which leaves the foe placed by hand.
        room.EnemySpawnDatas.Clear();
        SceneObject foe = Pool.GetIn(driver.Content.Get<Template>(Foe), room.Object);
        foe.Position = new(far.SpawnPos.X, far.SpawnPos.Y);
        Player hero = driver.Put<Player>("warrior", (int)place.SpawnPos.X, (int)place.SpawnPos.Y);
        // His first death is final and ends the loop below.
        hero.ResurrectionAvailable = false;
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        foe.Get<HealthSystem>().SetCheatImmortal(true);
        game.SetRoomPhase(GameManager.RoomPhase.Active);

        int hits = 0;
        HealthSystem health = hero.HealthSystem;
        health.OnDamaged += _ => hits++;
        var watch = new WarningWatch(driver, hero);
        var bot = new Dodger(driver, room, watch);
        double start = driver.Game.Clock.RealTime;
        // The order matters: the game moves on, the watch looks at the new state, and then the bot
        // acts with what the watch knows.
        while (!hero.IsDie && driver.Game.Clock.RealTime < start + seconds)
        {
            driver.Step();
            watch.Step();
            if (dodges)
                bot.Step();
        }
        // Health below zero counts as zero, so the last share lies between 0 and 1: 30 of 120
        // gives 0.25.
        return new(
            !hero.IsDie,
            Math.Round(driver.Game.Clock.RealTime - start, 1),
            hits,
            Math.Round(Math.Max(0, health.CurrentHp) / (double)health.MaxHp, 2),
            watch.Hits
        );
    }

    /// <summary>Measures steps with that many traps of all kinds around an invulnerable hero.</summary>
    static StepTimes Measure(int seconds, int traps)
    {
        // Kinds are dealt in turn. With 50 traps the first five kinds come six times and the other
        // four five times.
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
        GameManager game = driver.Find<GameManager>();
        RoomController room = driver.Make(
            new RoomController { roomData = new(default, RoomType.CombatNoSecret, Size, 0, 0) }
        );
        // A living foe in the far corner counts towards clearing the room, so the room isn't
        // cleared while it is measured.
        room.RegisterSpawnedEnemy(driver.Put<Enemy>("sparring-foe", Size - 1, Size - 1), countTowardsClear: true);
        game.SetState(GameManager.GameState.InRun);
        game.CurrentRoom = room;
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        for (int i = 0; i < traps; i++)
        {
            // Ten traps stand in a row, with an empty row between: trap 37 lands in column 9 and
            // row 8. Fifty reach column 11 and row 10, within the 13 cells of a side.
            Grid cell = driver[2 + i % 10, 2 + i / 10 * 2];
            TileResolver.InitializeGridComponents(
                driver.Content.Get<Template>(kinds[i % kinds.Length]).Copy(room.Object, new(cell.x, cell.y)),
                cell,
                room
            );
        }
        return StepTimes.Measure(driver.Game, seconds, WarmUpSeconds);
    }

    /// <summary>
    /// Hits counts the damage events of the hero, By is the watch's own count, and HealthLeft is a
    /// share of his full health.
    /// </summary>
    sealed record Life(bool Lives, double Seconds, int Hits, double HealthLeft, Dictionary<string, int> By);
}
