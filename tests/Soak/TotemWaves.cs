/*
 * Starts wave after wave in one game, ends each in one of six ways at a random moment, and then
 * looks for remains. Enter first changes to the right map. In each wave totems and sometimes marks
 * begin to summon, the chosen end cuts in, and after some time the foes still alive are killed and
 * the manager is set to waiting. Only then are reserved cells, effects, marks, foes and pending
 * spawns looked for, since before that they may be there rightly. The driver is closed before the
 * report is written.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// Calls waves out of totems and marks, and calls them off at any moment in any way. Nothing of them may be left
/// behind.
/// </summary>
static class TotemWaves
{
    [Trial("--totems", "calls waves out of totems and calls them off at any moment, and looks what is left of them")]
    public static int Run(int waves = 3, int seed = 1)
    {
        var wrong = new List<string>();
        var ends = new Dictionary<string, int>();
        int foes = 0;
        var dice = new Random(seed);
        using (GameDriver driver = GameDriver.Start("special", seed))
        {
            GameManager game = driver.Find<GameManager>();
            WaveModeManager manager = driver.Find<WaveModeManager>();
            Enter(driver);
            for (int wave = 0; wave < waves; wave++)
            {
                // Room and totems are looked up anew for each wave, so none are carried over from
                // the one before.
                RoomController room = game.CurrentRoom;
                var totems = new List<WaveMonsterTotem>();
                room.Object.GetAllInChildren(totems);
                game.ActivePlayer?.HealthSystem.RestoreFullHealth();
                manager.waveStartEvent?.Invoke();
                List<GridTile> tiles = room.GetWalkableGridTiles();
                // Tries to put down up to three marks. A drawn tile that is covered, reserved or
                // occupied is passed over and not drawn again, so there may be fewer.
                for (int mark = dice.Next(4); mark > 0; mark--)
                    if (
                        tiles[dice.Next(tiles.Count)].ThisGrid is { HasCovers: false, ReservedBy: null } cell
                        && !cell.HasMainObject()
                    )
                        driver.Put<EnemySummonSpawner>("summoning-mark", cell.x, cell.y);
                // Between 0 and 2.19, so the end may come before, during or after the summoning. A
                // draw of 137 gives 1.37.
                driver.Run(dice.Next(0, 220) / 100f);
                // Each end is as likely as the others. "fought" has no case in the switch below:
                // that wave simply goes on, for comparison with those cut short.
                string end = dice.Next(6) switch
                {
                    0 => "called off",
                    1 => "wave over",
                    2 => "totem off",
                    3 => "room left",
                    4 => "felled",
                    _ => "fought",
                };
                ends[end] = ends.GetValueOrDefault(end) + 1;
                switch (end)
                {
                    case "called off":
                        totems[dice.Next(totems.Count)].CancelPendingSummons();
                        break;
                    case "wave over":
                        manager.SetState(WaveModeManager.WaveState.Waiting);
                        break;
                    case "totem off":
                        WaveMonsterTotem one = totems[dice.Next(totems.Count)];
                        // Off for less than 1 and then on again, so it can summon in later waves
                        // and anything that wrongly goes on after the break can show itself.
                        one.Object.IsOn = false;
                        driver.Run(dice.Next(0, 100) / 100f);
                        one.Object.IsOn = true;
                        break;
                    case "room left":
                        room.DeactivateRoom();
                        driver.Run(dice.Next(0, 100) / 100f);
                        room.ActivateRoom();
                        break;
                    case "felled":
                        room.KillAllEnemies();
                        break;
                }
                // Gives a summoning that was not really called off time to bring out its foes,
                // before they are counted and killed.
                driver.Run(3);
                foes += room.GetAliveEnemyCount();
                // More may appear after the first killing, so it is repeated. After ten rounds it
                // stops, and whoever is still alive is reported below.
                for (int times = 0; times < 10 && room.HasLivingEnemies; times++)
                {
                    room.KillAllEnemies();
                    driver.Run(1);
                }
                // Until then the next ones come by the clock.
                manager.SetState(WaveModeManager.WaveState.Waiting);
                driver.Run(1.5f);
                // Only cells held by a totem count; a reservation by something else is none of
                // this trial's business.
                int reserved = tiles.Count(tile => tile.ThisGrid?.ReservedBy is WaveMonsterTotem);
                bool hasEffect = driver.Game.Tree.Root.FindBelow("Summoning", alsoInactive: false) is not null;
                bool hasMark = driver.Game.Scenes.Find<EnemySummonSpawner>() is not null;
                // One remnant is enough, and a wave gives one message at most. A totem with a
                // spawn still pending also counts, though the message does not name it.
                if (
                    reserved > 0
                    || hasEffect
                    || hasMark
                    || room.HasLivingEnemies
                    || manager.LivingEnemies > 0
                    || totems.Exists(totem => totem.HasPendingMonsterSpawn)
                )
                    wrong.Add(
                        $"wave {wave}, {end}: {reserved} cells reserved, effect {hasEffect}, mark {hasMark}, foes "
                            + $"{room.HasLivingEnemies}, tracked {manager.LivingEnemies}"
                    );
                manager.SetState(WaveModeManager.WaveState.Waiting);
            }
        }
        // Prints thirty at most, while the report and the result go by the full number.
        foreach (string problem in wrong.Take(30))
            Console.Error.WriteLine(problem);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    waves,
                    seed,
                    foes,
                    ends,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>
    /// Goes through the maps with N until the name shown is TrialOfBlasphemer. The key is pressed
    /// before the first look, so even if that map is already chosen it moves on and has to come
    /// round again.
    /// </summary>
    internal static void Enter(GameDriver driver)
    {
        do driver.Press(Key.N);
        while (driver.Find<SpecialMapTryout>().mapName.Value != nameof(GameModeType.TrialOfBlasphemer));
        driver.Run(1);
    }
}
