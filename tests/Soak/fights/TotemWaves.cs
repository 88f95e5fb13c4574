/*
 * Starts waves on the map of the totems, breaks each off at a random moment in one of six ways,
 * and looks for remains. Play leads a wave through its order: start, marks, a random wait,
 * CallOff, time for late summons, FellAll, and only then WhatIsLeft, which would otherwise find
 * the foes still fighting. The game and its room stay the same from wave to wave, so remains of
 * one can show up in the next. Findings, the tally of endings and the number of foes add up until
 * Run tells them.
 */
using Engine;

/// <summary>
/// Lets totems and marks summon waves of foes, and cancels them at any moment in any way. Nothing of them may be left.
/// </summary>
sealed class TotemWaves(GameDriver driver, Random dice)
{
    readonly WaveModeManager _manager = driver.Find<WaveModeManager>();
    readonly Findings _wrong = new();
    readonly Tally _ends = new();
    /// <summary>
    /// Sums up the foes alive three seconds after each ending; it is reported, but not checked.
    /// </summary>
    int _foes;

    [Trial("--totems", "lets totems summon waves and cancels them at any moment, and checks what is left of them")]
    public static int Run(int waves = 3, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("special", seed);
        Enter(driver);
        // The constructor looks up the wave manager at once, so the map is chosen before. The seed
        // also drives these dice, so the choices can be repeated.
        var totems = new TotemWaves(driver, new Random(seed));
        for (int wave = 0; wave < waves; wave++)
            totems.Play(wave);
        return totems._wrong.Tell(
            new
            {
                waves,
                seed,
                foes = totems._foes,
                ends = totems._ends,
            }
        );
    }

    static void Enter(GameDriver driver)
    {
        do driver.Press(Key.N);
        while (driver.Find<SpecialMapTryout>().mapName.Value != nameof(GameModeType.TrialOfBlasphemer));
        driver.Run(1);
    }

    void Play(int wave)
    {
        GameManager game = driver.Find<GameManager>();
        RoomController room = game.CurrentRoom;
        var totems = new List<WaveMonsterTotem>();
        room.Object.GetAllInChildren(totems);
        game.ActivePlayer?.HealthSystem.RestoreFullHealth();
        _manager.waveStartEvent?.Invoke();
        PutMarks(room);
        // Between 0 and 2.19 seconds, so the ending may meet the wave before, during or after a
        // summoning.
        driver.Run(dice.Next(0, 220) / 100f);
        string end = CallOff(room, totems);
        _ends.Add(end);
        driver.Run(3);
        _foes += room.GetAliveEnemyCount();
        FellAll(room);
        if (WhatIsLeft(room, totems) is { } left)
            _wrong.Add($"wave {wave}, {end}: {left}");
        _manager.SetState(WaveModeManager.WaveState.Waiting);
    }

    void PutMarks(RoomController room)
    {
        List<GridTile> tiles = room.GetWalkableGridTiles();
        // Makes none to three tries. One that hits a covered, reserved or occupied cell is
        // dropped, not repeated, so there may be fewer marks than tries.
        for (int mark = dice.Next(4); mark > 0; mark--)
            if (
                tiles[dice.Next(tiles.Count)].ThisGrid is { HasCovers: false, ReservedBy: null } cell
                && !cell.HasMainObject()
            )
                driver.Put<EnemySummonSpawner>("summoning-mark", cell.x, cell.y);
    }

    /// <returns>How the wave ended.</returns>
    string CallOff(RoomController room, List<WaveMonsterTotem> totems)
    {
        switch (dice.Next(6))
        {
            case 0:
                totems[dice.Next(totems.Count)].CancelPendingSummons();
                return "called off";
            case 1:
                _manager.SetState(WaveModeManager.WaveState.Waiting);
                return "wave over";
            case 2:
                WaveMonsterTotem one = totems[dice.Next(totems.Count)];
                // The totem is off for up to 0.99 seconds and then on again, so that it can serve
                // the following waves.
                one.Object.IsOn = false;
                driver.Run(dice.Next(0, 100) / 100f);
                one.Object.IsOn = true;
                return "totem off";
            case 3:
                room.DeactivateRoom();
                driver.Run(dice.Next(0, 100) / 100f);
                room.ActivateRoom();
                return "room left";
            case 4:
                // Fells the foes who stand there now, but leaves the wave's state and the pending
                // summons alone.
                room.KillAllEnemies();
                return "felled";
            default:
                return "fought";
        }
    }

    void FellAll(RoomController room)
    {
        // Foes may still appear while the others fall, hence several rounds, a second apart.
        // Whoever outlives the tenth is reported by WhatIsLeft.
        for (int times = 0; times < 10 && room.HasLivingEnemies; times++)
        {
            room.KillAllEnemies();
            driver.Run(1);
        }
        // Stops the waves, or their clock would summon more foes.
        _manager.SetState(WaveModeManager.WaveState.Waiting);
        driver.Run(1.5f);
    }

    string? WhatIsLeft(RoomController room, List<WaveMonsterTotem> totems)
    {
        // Counts only cells that a totem holds; a reservation by anybody else is no remainder.
        int reserved = room.GetWalkableGridTiles().Count(tile => tile.ThisGrid?.ReservedBy is WaveMonsterTotem);
        // Effects that are switched off don't count, only one that is still active.
        bool hasEffect = driver.Game.Tree.Root.FindBelow("Summoning", alsoInactive: false) is not null,
            hasMark = driver.Game.Scenes.Find<EnemySummonSpawner>() is not null,
            isAwaited = totems.Exists(totem => totem.HasPendingMonsterSpawn);
        return reserved > 0 || hasEffect || hasMark || isAwaited || room.HasLivingEnemies
            ? $"{reserved} cells reserved, effect {hasEffect}, mark {hasMark}, more awaited {isAwaited}, foes "
                + $"{room.HasLivingEnemies}"
            : null;
    }
}
