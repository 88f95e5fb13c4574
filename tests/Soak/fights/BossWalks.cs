using Engine;

/// <summary>
/// Lets a hero wander towards bosses who appear only when he comes near. Each walk must end in a fight, and no room may
/// count as cleared without one.
/// </summary>
static class BossWalks
{
    const int MostSteps = 2000;

    [Trial("--walks", "lets a bot wander towards bosses who appear only near the hero, and checks that each comes out")]
    public static int Run(int walks = 3, int seed = 1)
    {
        var wrong = new Findings();
        var steps = new List<double>();
        GameDriver? driver = null;
        try
        {
            for (int walk = 0; walk < walks; walk++)
            {
                // The errors of a game are checked when it ends, so a new one begins now and then.
                if (walk % 50 == 0)
                {
                    driver?.Dispose();
                    driver = GameDriver.Start("special", seed + walk);
                }
                if (Walk(driver, new Random(seed + walk), steps) is { } problem)
                    wrong.Add($"walk {seed + walk}: {problem}");
            }
            driver?.Dispose();
        }
        catch (Exception problem)
        {
            wrong.Add(problem.ToString());
        }
        steps.Sort();
        return wrong.Tell(
            new
            {
                walks,
                seed,
                steps = new
                {
                    least = Sorted.At(steps, 0),
                    median = Sorted.At(steps, 0.5),
                    most = Sorted.At(steps, 1),
                },
            }
        );
    }

    /// <returns>What is wrong; null when the walk ended in a fight.</returns>
    static string? Walk(GameDriver driver, Random dice, List<double> lengths)
    {
        string mode = EnterAnyMode(driver, dice);
        RoomController room = driver.Find<GameManager>().CurrentRoom;
        EnemyType[] bosses =
        [
            .. driver
                .Find<DataManager>()
                .EnemyDB.bosses.Where(boss => boss.prefab?.Get<Enemy>()?.data.gridSize.x <= 3)
                .Select(boss => boss.enemyType),
        ];
        EnemyType boss = bosses[dice.Next(bosses.Length)];
        // The hall has space for the boss at any distance, the island of the raid only near his own place.
        int distance = mode == nameof(GameModeType.BorderBlockade) ? dice.Next(12, 15) : dice.Next(8, 14);
        Vector2Int start = RoomRngKeyUtility.ToGridPos(room.GetPlayerSpawnData(0).SpawnPos);
        room.DeactivateRoom();
        room.EnemySpawnDatas[0] = new((int)boss, new(start.x + dice.Next(-1, 2), start.y + distance, 0), "walk");
        room.ActivateRoom();
        return Wander(driver, room, dice, lengths) is { } problem ? $"{mode}, {boss} at {distance}: {problem}" : null;
    }

    /// <returns>The name of the mode, which has a boss in its only room.</returns>
    static string EnterAnyMode(GameDriver driver, Random dice)
    {
        string[] modes =
        [
            .. driver
                .Find<StageManager>()
                .specialMapRegistry.entries.Where(static map => map.tags.Contains(SpecialMapTag.SingleBoss))
                .Select(static map => $"{map.gameMode}"),
        ];
        string mode = modes[dice.Next(modes.Length)];
        SpecialMapTryout tryout = driver.Find<SpecialMapTryout>();
        do driver.Press(Key.N);
        while (tryout.mapName.Value != mode);
        driver.Run(0.2f);
        return mode;
    }

    /// <summary>Takes steps in any direction, mostly ahead, until the boss comes out.</summary>
    static string? Wander(GameDriver driver, RoomController room, Random dice, List<double> lengths)
    {
        Player hero = driver.Find<GameManager>().ActivePlayer;
        Grid? start = hero.ThisGrid;
        for (int step = 0; step < MostSteps; step++)
        {
            if (room.IsCleared)
                return $"clear without a fight after {step} steps";
            if (room.HasLivingEnemies)
            {
                lengths.Add(step);
                return null;
            }
            driver.Press(
                dice.Next(10) switch
                {
                    0 => Key.A,
                    1 => Key.D,
                    2 => Key.S,
                    _ => Key.W,
                }
            );
            driver.Run(0.25f);
        }
        return $"nobody came; the hero is at {hero.ThisGrid?.pos} from {start?.pos}";
    }
}
