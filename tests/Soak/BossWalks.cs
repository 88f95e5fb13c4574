/*
 * Each walk picks a mode for a single boss, puts a random boss some way up from the hero's start,
 * and presses random keys until a living enemy is there. Walk returns null for a good walk and a
 * sentence for a bad one, which Run collects with the number that seeded the dice. Games are
 * shared by up to fifty walks, so a walk must set up its own mode and room. The exit code is 1 as
 * soon as one finding exists.
 */
using Engine;

/// <summary>
/// Lets a hero wander towards bosses who are held back. Each walk must end in a fight, and none in a room that is
/// clear.
/// </summary>
static class BossWalks
{
    /// <summary>
    /// Each step lasts a quarter of a second, so a walk gives up after 500 seconds of game time.
    /// </summary>
    const int MostSteps = 2000;

    [Trial("--walks", "lets a bot wander towards bosses who are held back, and looks whether each comes out")]
    public static int Run(int walks = 3, int seed = 1)
    {
        var wrong = new Findings();
        var steps = new List<double>();
        GameDriver? driver = null;
        try
        {
            for (int walk = 0; walk < walks; walk++)
            {
                // A game that ends looks at its log of errors, so a new one begins now and then.
                if (walk % 50 == 0)
                {
                    driver?.Dispose();
                    driver = GameDriver.Start("special", seed + walk);
                }
                // The dice depend on seed + walk alone. A finding for "walk 7" can be thrown again
                // with walks 1 and seed 7, though then in a fresh game.
                if (Walk(driver, new Random(seed + walk), steps) is { } problem)
                    wrong.Add($"walk {seed + walk}: {problem}");
            }
            // Inside the try, so that what the last game throws on closing becomes a finding too.
            driver?.Dispose();
        }
        catch (Exception problem)
        {
            // An exception ends the remaining walks and counts as one finding.
            wrong.Add(problem.ToString());
        }
        steps.Sort();
        Trials.Tell(
            new
            {
                walks,
                seed,
                wrong = wrong.Count,
                steps = new
                {
                    least = Sorted.At(steps, 0),
                    median = Sorted.At(steps, 0.5),
                    most = Sorted.At(steps, 1),
                },
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    static string? Walk(GameDriver driver, Random dice, List<double> lengths)
    {
        GameManager game = driver.Find<GameManager>();
        SpecialMapTryout tryout = driver.Find<SpecialMapTryout>();
        string[] modes =
        [
            .. driver
                .Find<StageManager>()
                .specialMapRegistry.entries.Where(static map => map.tags.Contains(SpecialMapTag.SingleBoss))
                .Select(static map => $"{map.gameMode}"),
        ];
        string mode = modes[dice.Next(modes.Length)];
        // N is pressed at least once, even if the mode is already shown. The list must come round
        // to the wanted mode, as nothing else ends the loop.
        do driver.Press(Key.N);
        while (tryout.mapName.Value != mode);
        driver.Run(0.2f);
        RoomController room = game.CurrentRoom;
        Vector2Int start = RoomRngKeyUtility.ToGridPos(room.GetPlayerSpawnData(0).SpawnPos);
        bool isRaid = mode == nameof(GameModeType.BorderBlockade);
        // Where the prefab or its Enemy is missing, the comparison with null is false, and the
        // boss is left out.
        EnemyType[] bosses =
        [
            .. driver
                .Find<DataManager>()
                .EnemyDB.bosses.Where(boss => boss.prefab?.Get<Enemy>()?.data.gridSize.x <= 3)
                .Select(boss => boss.enemyType),
        ];
        EnemyType boss = bosses[dice.Next(bosses.Length)];
        // The hall has room for the boss at any distance, the island of a raid only around his own place.
        int distance = isRaid ? dice.Next(12, 15) : dice.Next(8, 14);
        // The room is shut before its first spawn is replaced and opened afterwards, so that
        // opening it works with the new boss. He stands at most one cell to the side of the start,
        // and 8 to 13 cells up, or 12 to 14 in a raid.
        room.DeactivateRoom();
        room.EnemySpawnDatas[0] = new((int)boss, new(start.x + dice.Next(-1, 2), start.y + distance, 0), "walk");
        room.ActivateRoom();
        Player hero = game.ActivePlayer;
        string what = $"{mode}, {boss} at {distance}";
        for (int step = 0; step < MostSteps; step++)
        {
            if (room.IsCleared)
                return $"{what}: clear without a fight after {step} steps";
            if (room.HasLivingEnemies)
            {
                lengths.Add(step);
                return null;
            }
            // Seven of ten presses go up, where the boss is; left, right and down get one each. So
            // the hero drifts towards him without a straight path.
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
        return $"{what}: nobody came; the hero is at {hero.ThisGrid?.pos} from {start}";
    }
}
