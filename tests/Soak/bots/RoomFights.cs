/*
 * Checks that a combat or boss room comes back as it was after the game is restarted. Play starts
 * a first game, where a bot fights for a random while, the room's state is noted and the run is
 * saved. A second game on the same ForgetfulFiles builds the room again, and Difference compares
 * it with the notes before Clear lets a bot finish the fight. Both visits go through Enter, which
 * derives the layout from the seed, so they must pass the same one.
 */
using System.Diagnostics;
using System.Text;
using Engine;

/// <summary>A bot fights in a room, the game is closed at some moment, and a new one continues from the save.</summary>
public static class RoomFights
{
    const float LongestSeconds = 240,
        LongestSecondsOfFirstVisit = 15;
    /// <summary>
    /// The seed picks a stage by its index here, so a new StageType member can change which stage
    /// an old seed leads to.
    /// </summary>
    static readonly StageType[] _stages =
    [
        .. Enum.GetValues<StageType>()
            .Where(stage =>
                stage is not (StageType.Camp or StageType.Tutorial)
                && StageTypeConverter.StageTypeToFlag(stage) > StageTypeWithFlag.Camp
            ),
    ];

    /// <returns>What is wrong; null when the room was the same again and could be cleared.</returns>
    public static string? Play(int seed, List<double> milliseconds)
    {
        var files = new ForgetfulFiles();
        // One source serves both visits, so what the second bot draws depends on how much the
        // first visit has used up.
        var chance = new Random(seed);
        LeftRoom left;
        using (GameDriver driver = GameDriver.Start(seed: seed, files: files))
            left = FightAndLeave(driver, seed, chance, milliseconds);
        // The driver gets another seed, but Enter still gets the first one. With a different one
        // it could choose another layout, and the comparison would be meaningless.
        using (GameDriver driver = GameDriver.Start(seed: seed + 1, files: files))
        {
            RoomController room = Enter(driver, seed, isNew: false, milliseconds);
            // The comparison has to come first, because the bot changes the room. When a
            // difference is found, Clear doesn't run at all.
            return Difference(room, left) ?? Clear(driver, room, new Bot(driver, chance));
        }
    }

    /// <summary>Fights for a while, and saves the run.</summary>
    static LeftRoom FightAndLeave(GameDriver driver, int seed, Random chance, List<double> milliseconds)
    {
        RoomController room = Enter(driver, seed, isNew: true, milliseconds);
        // Both descriptions are taken before the bot's first step, so foes who appear during the
        // fight aren't in the list.
        string atFirst = Describe(room);
        (string Key, string Foe)[] foes = [.. Foes(room)];
        var bot = new Bot(driver, chance);
        // The length is a random share of the limit: a draw of 0.4 gives 6 of the 15 seconds. The
        // fight ends sooner when the room is cleared.
        for (
            double end = driver.Game.Clock.RealTime + chance.NextDouble() * LongestSecondsOfFirstVisit;
            driver.Game.Clock.RealTime < end && !room.IsCleared;
            bot.Step()
        )
            driver.Step();
        // A blow that is under way would still break a pot while the save is being written.
        driver.Game.Clock.Pause(driver);
        // Takes the foes from the entry and drops those whose key the room's records list as
        // fallen.
        string[] waiting = [.. foes.Where(one => !room.Records.HasFallen(one.Key)).Select(static one => one.Foe)];
        var left = new LeftRoom(room.IsCleared, atFirst, waiting, Breakables(room));
        driver.Find<SaveLoadDataManager>().SaveRuntimeCheckpointAtGateway(immediate: true);
        // The save has to be finished before the caller disposes the driver, since the next game
        // continues from it.
        driver.FinishSaving();
        return left;
    }

    /// <summary>How the room differs from the one that was left; null when it doesn't.</summary>
    static string? Difference(RoomController room, LeftRoom left)
    {
        if (room.IsCleared != left.IsCleared)
            return $"{room} was {(left.IsCleared ? "" : "not ")}cleared, and now it is the other way round";
        // The lasting things are compared with the entry, not with the moment of leaving. For a
        // cleared room this and the foes are skipped, and only the breakables count.
        if (!left.IsCleared && Describe(room) != left.AtFirst)
            return $"{room} was\n{left.AtFirst}\nand is\n{Describe(room)}";
        string[] foes = [.. Foes(room).Select(static one => one.Foe)];
        // The order counts too: the same foes in another order are a difference.
        if (!left.IsCleared && !foes.SequenceEqual(left.Foes))
            return $"{room} was left with {string.Join(", ", left.Foes)}, and has {string.Join(", ", foes)}";
        return Breakables(room) == left.Breakables
            ? null
            : $"{room} was left with\n{left.Breakables}\nand has\n{Breakables(room)}";
    }

    /// <returns>Why the room can't be cleared; null when it is.</returns>
    static string? Clear(GameDriver driver, RoomController room, Bot bot)
    {
        for (; !room.IsCleared; bot.Step())
        {
            // The limit applies to the game's clock itself, not to the time since this loop began.
            if (driver.Game.Clock.RealTime > LongestSeconds)
                return $"{room} can't be cleared: {FoesLeft(room)}";
            driver.Step();
            // An active, living foe without a cell ends the attempt at once, rather than after the
            // time limit.
            if (
                room.SpawnedEnemies.FirstOrDefault(enemy =>
                    enemy is { IsDie: false, IsVanished: false, ThisGrid: null, Object.IsActive: true }
                ) is
                { } lost
            )
                return $"{lost} of {room} has no cell";
        }
        return null;
    }

    /// <summary>Enters with a warrior who hits hard and can't die.</summary>
    /// <param name="prepare">Changes the run before the room is built.</param>
    public static RoomController Enter(
        GameDriver driver,
        int seed,
        bool isNew,
        List<double> milliseconds,
        Action<SaveLoadDataManager>? prepare = null
    )
    {
        RoomController room = Enter(driver, seed, isNew, "warrior", milliseconds, prepare);
        if (GameManager.Instance.ActivePlayer is not { HealthSystem: var health, AttributeSystem: var stats })
            throw new InvalidOperationException("Nobody plays.");
        health.SetCheatImmortal(true);
        stats.AddModifier(StatType.Attack, new(3, ModifierType.Percent, driver, StatModifierLayer.Run));
        return room;
    }

    /// <summary>Enters with a hero who is as strong as in the game.</summary>
    public static RoomController Enter(
        GameDriver driver,
        int seed,
        bool isNew,
        string heroName,
        List<double> milliseconds,
        Action<SaveLoadDataManager>? prepare = null
    )
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        RoomPrefabEntry[] layouts =
        [
            .. driver
                .Find<DataManager>()
                .RoomDB.allRooms.Where(one =>
                    one.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret or RoomType.Boss
                ),
        ];
        // Layouts change fastest, and the stage moves on after each full round of them. With 10
        // layouts, seed 23 gives layout 3 and stage index 2, if there are that many stages. The
        // seed mustn't be negative, as the remainder could then be a negative index.
        RoomPrefabEntry layout = layouts[seed % layouts.Length];
        // When continuing, the run's progress stays as InitializeFromLocal has loaded it.
        if (isNew)
        {
            save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
            save.ActiveRun.runInProgress = true;
            save.ActiveRun.runId = $"soak {seed}";
            save.ActiveRun.runSeed = seed;
            save.Progress.currentStage = _stages[seed / layouts.Length % _stages.Length];
            // The first room has the layout's own type, because room 0 is the one built from that
            // layout below.
            save.Progress.currentStageData = new(1, [layout.roomType, RoomType.Boss], seed);
        }
        // Runs after the reset, which could otherwise undo its changes, and before LayRun reads
        // the stage data. It is also called when a run is continued.
        prepare?.Invoke(save);
        GameManager game = driver.Find<GameManager>();
        game.SetState(GameManager.GameState.InRun);
        StageManager stages = driver.Find<StageManager>();
        stages.LayRun(save.Progress.currentStageData);
        // Only the building is timed, so each entry adds one number to the list.
        long start = Stopwatch.GetTimestamp();
        RoomController room = RoomController.Build(stages.GetRoom(0), layout);
        milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        CharacterSpawnData place = room.GetPlayerSpawnData(0);
        Player hero = driver.Put<Player>(heroName, (int)place.SpawnPos.X, (int)place.SpawnPos.Y);
        driver.Find<EventManager>().OnPlayerSpawned?.Invoke(hero);
        if (isNew)
            game.EnterRoom(room);
        else
            driver.Find<EventManager>().ResumeRoom(() => game.EnterRoom(room));
        game.BroadcastRoomStart(room.roomData);
        return room;
    }

    /// <summary>Which foes are left, and where.</summary>
    public static string FoesLeft(RoomController room) =>
        string.Join(
            ", ",
            room.SpawnedEnemies.Where(foe => !foe.IsDie)
                .Select(foe =>
                    $"{foe.enemyType} on {foe.ThisGrid} ({foe.CurrentState}, {foe.CurrentHp} of {foe.MaxHp})"
                )
        );

    /// <summary>All who wait there, by the names under which the save knows them.</summary>
    static IEnumerable<(string Key, string Foe)> Foes(RoomController room) =>
        room.SpawnedEnemies.Select(static foe =>
            (foe.LootObjectKey, $"{foe.enemyType} at {foe.SpawnGrid} {foe.EliteVariant}")
        );

    /// <summary>What must stand at the same place after a restart.</summary>
    static string Describe(RoomController room)
    {
        // The text is compared as a whole, so it relies on Cells giving the same order each time.
        var text = new StringBuilder();
        foreach (Grid cell in Cells(room))
            if (cell.GridTile is not null || cell.GridEntity is GridFeature and not Wall)
            {
                text.Append(cell);
                if (cell.GridTile is { } tile)
                    text.Append(' ').Append(tile.Object.Name);
                // Pots and skulls add no name here, since Breakables lists them as they were at
                // the moment of leaving.
                if (cell.GridEntity is GridFeature and not (Pot or Skull or Wall))
                    text.Append(' ')
                        .Append(
                            cell.GridEntity.Object.Get<PoolKeyHolder>()?.PrefabKey?.Name ?? cell.GridEntity.Object.Name
                        );
                // Items lying on the floor are left out of the description.
                foreach (GridCover cover in cell.GridCovers.Where(cover => cover is not ItemEntity))
                    text.Append(' ').Append(cover.GetType().Name);
                text.AppendLine();
            }
        return text.ToString();
    }

    /// <summary>
    /// Unlike Describe, this is compared with the moment of leaving, so what the hero broke must
    /// still be broken after the restart.
    /// </summary>
    static string Breakables(RoomController room) =>
        string.Join(
            " ",
            Cells(room)
                .Where(cell => cell.GridEntity is Pot or Skull or Wall)
                .Select(cell => $"{cell.GridEntity.GetType().Name}{cell}")
        );

    /// <summary>
    /// Goes row by row, and shifts each place in the plan by the room's position in the grid. A
    /// plan of 3 columns and 2 rows gives (0, 0), (1, 0), (2, 0), (0, 1) and so on. The cells are
    /// looked up only while the caller iterates.
    /// </summary>
    internal static IEnumerable<Grid> Cells(RoomController room)
    {
        RoomPlan plan = room.Object.Get<RoomPlan>();
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            yield return Game.Of<GridRepository>().GetGridAt(room.roomData.gridPosition + new Vector2Int(x, y));
    }

    /// <param name="AtFirst">What stood there when the hero came in.</param>
    /// <param name="Foes">Who hadn't fallen when he left.</param>
    /// <param name="Breakables">The pots, skulls and walls that were whole when he left.</param>
    sealed record LeftRoom(bool IsCleared, string AtFirst, string[] Foes, string Breakables);
}
