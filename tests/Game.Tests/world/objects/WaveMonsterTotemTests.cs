/*
 * Checks how a totem in a 9 by 9 room calls wave foes: which cells it reserves, when the foes
 * stand there, and what makes it drop them. The constructor sets the same scene for each test,
 * with the hero at (0, 0), the totem at (4, 4) under the room, a run in progress and a wave going
 * on. Tests ask for foes through Call, let game time pass, and read Reserved and the room's count
 * of living foes.
 */
using Engine;
using Xunit;

public sealed class WaveMonsterTotemTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly RoomController _room;
    readonly WaveMonsterTotem _totem;

    public WaveMonsterTotemTests()
    {
        _driver.Put<Player>("warrior", 0, 0);
        _room = _driver.MakeRoom(RoomType.TrialOfBlasphemer);
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 9; y++)
            _room.RegisterGridTile(_driver[x, y].GridTile);
        _totem = _driver.Put<WaveMonsterTotem>("wave-totem", 4, 4);
        _totem.Object.SetParent(_room.Object);
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Waves.SetState(WaveModeManager.WaveState.InWave);
    }

    WaveModeManager Waves => _driver.Find<WaveModeManager>();
    /// <summary>
    /// Scans the cells anew at each read, x before y, so an expected array must be written in that
    /// order.
    /// </summary>
    Grid[] Reserved =>
        [
            .. from x in Enumerable.Range(0, 9)
            from y in Enumerable.Range(0, 9)
            where _driver[x, y].ReservedBy == _totem
            select _driver[x, y],
        ];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Foes_come_to_the_nearest_cells_that_are_free()
    {
        // Of the eight cells around (4, 4) the pot takes (4, 5) and the flag rules out (5, 4).
        // That leaves six for five foes, and (5, 5) goes unused.
        _driver.Put<Pot>("pot", 4, 5);
        _driver[5, 4].ImpossibleSpawn = true;
        Call(5);
        Assert.Equal([_driver[3, 3], _driver[3, 4], _driver[3, 5], _driver[4, 3], _driver[5, 3]], Reserved);
        Assert.True(_totem.HasPendingMonsterSpawn);
        _driver.Run(0.7f);
        Assert.Equal((false, 5), (_totem.HasPendingMonsterSpawn, _room.GetAliveEnemyCount()));
        // The 30 is the healthMultiplier from Call. Dividing by the base health keeps the check
        // free of how much a slime has.
        Assert.Equal(30f, _room.SpawnedEnemies[0].MaxHp / _room.SpawnedEnemies[0].BaseMaxHp, 3);
        Assert.Empty(Reserved);
    }

    [Theory]
    [InlineData("the wave is over")]
    [InlineData("the hero has left")]
    [InlineData("called off")]
    [InlineData("switched off")]
    [InlineData("somebody came first")]
    public void Whoever_is_no_longer_wanted_leaves_nothing_behind(string why)
    {
        Call(3);
        // At 0.3 seconds the foes are still pending, so each case strikes between the reservation
        // and the arrival.
        _driver.Run(0.3f);
        switch (why)
        {
            case "the wave is over":
                Waves.SetState(WaveModeManager.WaveState.Waiting);
                break;
            case "the hero has left":
                _driver.Find<GameManager>().CurrentRoom = null;
                break;
            case "called off":
                _totem.CancelPendingSummons();
                break;
            case "switched off":
                _totem.Object.IsOn = false;
                break;
            case "somebody came first":
                // Reserved is a finished array, so covering one cell can't disturb the loop over
                // the others.
                foreach (Grid cell in Reserved)
                    _driver.Make(new PendingBossSpawnGridCover()).Initialize(cell);
                break;
        }
        _driver.Run(2);
        Assert.Equal((0, false), (_room.GetAliveEnemyCount(), _totem.HasPendingMonsterSpawn));
        Assert.Empty(Reserved);
        Assert.Null(_driver.Game.Scenes.Find<AutoReturnToPool>());
    }

    [Fact]
    public void Nothing_breaks_it_but_the_end_of_its_room()
    {
        _totem.TakeDamage(Fighters.Hit(1000));
        _totem.BreakObstacle();
        Assert.Equal(_totem, _driver[4, 4].GridEntity);
        // The scope covers just this one call and is closed before the assertion.
        using (GridFeature.BeginTeardownBreakScope())
            _totem.BreakObstacle();
        Assert.Null(_driver[4, 4].GridEntity);
    }

    [Fact]
    public void The_plate_calls_a_wave_only_while_none_runs()
    {
        int called = 0;
        Waves.waveStartEvent += () => called++;
        WaveModePlatform plate = _driver.Put<WaveModePlatform>("wave-plate", 1, 0);
        Sprite look = plate.Object.GetInChildren<Sprite>();
        Assert.Equal((false, plate.inactiveSprite), (plate.CanActivate, look.picture));
        // This step leads onto the plate during a wave. Later D leads off it to (2, 0) and A back
        // on, which makes the single call.
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        Assert.Equal(0, called);
        Waves.SetState(WaveModeManager.WaveState.Waiting);
        Assert.Equal(plate.activeSprite, look.picture);
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        _driver.Press(Key.A);
        _driver.Run(0.5f);
        Assert.Equal(1, called);
    }

    void Call(int foes)
    {
        _driver.Find<GameManager>().CurrentRoom = _room;
        _totem.SpawnMonsters(
            [
                .. Enumerable.Repeat(
                    new WaveModeConfig.MonsterEntry { enemyType = EnemyType.Slime, healthMultiplier = 30 },
                    foes
                ),
            ],
            _room
        );
    }
}
