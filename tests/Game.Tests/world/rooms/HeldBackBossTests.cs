/*
 * Plays special maps whose boss is held back until the hero has come near, and checks that the
 * room is not won in the meantime. Play pages through the tryout to a mode, and Step walks the
 * hero with key presses. Manager, Room and Hero are looked up at each use, so they follow the game
 * into the chosen map. Distances are counted in cells from Start, the hero's spawn cell.
 */
using Engine;
using Xunit;

public sealed class HeldBackBossTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("special");

    GameManager Manager => _driver.Find<GameManager>();
    RoomController Room => Manager.CurrentRoom;
    Player Hero => Manager.ActivePlayer;
    Vector2Int Start => RoomRngKeyUtility.ToGridPos(Room.GetPlayerSpawnData(0).SpawnPos);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_boss_waits_until_the_hero_has_come_near_on_the_straight_way()
    {
        Play(GameModeType.GoldenGhoul);
        Assert.Equal((false, false, 0), (Room.IsCleared, Room.HasLivingEnemies, Room.GetAliveEnemyCount()));
        // No enemy is alive, yet a boss still to come must keep the room from being marked as
        // cleared.
        Room.TryMarkCleared();
        Assert.False(Room.IsCleared);
        Step(Key.W, 6);
        // Steps to the side and back again call nobody: after ten presses the hero is only six
        // rows up. The seventh row calls the boss, although the hero is two columns off the line.
        Step(Key.A, 2);
        Step(Key.S, 1);
        Step(Key.W, 1);
        Assert.False(Room.HasLivingEnemies);
        Step(Key.W, 1);
        Assert.Equal((1, false), (Room.GetAliveEnemyCount(), Room.IsCleared));
        _driver.StepUntil(() => !Manager.IsBossCinematicActive, maxSeconds: 10);
        // The end of his clock loses the fight, and makes nobody rage.
        BossBar bar = _driver.Find<FixedCanvasManager>().bossBar;
        Assert.Equal((true, false), (bar.time.Value.Length > 0, bar.rage.IsActive));
        Room.KillAllEnemies();
        Assert.True(Room.IsCleared);
    }

    [Fact]
    public void In_a_raid_the_bridge_falls_behind_the_hero_and_the_next_one_begins_there()
    {
        Play(GameModeType.BorderBlockade);
        Grid boss = _driver[Start.x, Start.y + 17],
            next = _driver[Start.x, Start.y + 9];
        Assert.Equal(
            (false, true, false),
            (boss.IsWalkable, next.IsWalkable, Room.TryGetBorderBlockadePartyRespawnPosition(out _))
        );
        Step(Key.W, 9);
        Assert.Equal((next, 1, boss), (Hero.ThisGrid, Room.GetAliveEnemyCount(), Room.SpawnedEnemies[0].ThisGrid));
        Assert.True(Room.TryGetBorderBlockadePartyRespawnPosition(out System.Numerics.Vector3 place));
        Assert.Equal(next.vector3Pos, place);
        // These are the eight cells the hero has crossed. He stands on the ninth, which stays and
        // becomes the place to respawn.
        for (int step = 1; step < 9; step++)
            Assert.Equal(TerrainType.Hole, _driver[Start.x, Start.y + step].GridTile?.ThisTerrainType);
        _driver.Run(2);
        // Assert.False fails on null as well, so a bridge that isn't found can't pass for one that
        // is hidden.
        Assert.False(
            _driver[Start.x, Start.y + 1].GridTile?.Object.FindBelow("Bridge", alsoInactive: true)?.Get<Sprite>()?.IsOn
        );
    }

    [Fact]
    public void A_boss_whose_place_is_taken_tries_again()
    {
        Play(GameModeType.Stardust);
        SokobanBox box = _driver.Put<SokobanBox>("push-box", Start.x, Start.y + 11);
        Step(Key.W, 7);
        // A spawn that failed must not count as a fight won.
        Assert.Equal((0, false), (Room.GetAliveEnemyCount(), Room.IsCleared));
        box.GridClear();
        // The hero is near enough already, so with the cell free any further step will do, even
        // one to the side.
        Step(Key.A, 1);
        Assert.Equal(1, Room.GetAliveEnemyCount());
    }

    /// <param name="distance">So many cells lie between him and the hero at first.</param>
    /// <param name="steps">So many steps of the hero call nobody, and the next one does.</param>
    [Theory]
    [InlineData(7, 4)]
    [InlineData(8, 5)]
    [InlineData(10, 6)]
    public void A_boss_never_appears_right_before_the_hero(int distance, int steps)
    {
        PutBoss(distance);
        Room.ActivateRoom();
        Assert.Equal(0, Room.GetAliveEnemyCount());
        Step(Key.W, steps);
        Assert.False(Room.HasLivingEnemies);
        // From 7 cells the fifth step calls the boss at a gap of 2, from 8 the sixth at 2, and
        // from 10 the seventh at 3.
        Step(Key.W, 1);
        Assert.True(Room.HasLivingEnemies);
    }

    [Fact]
    public void A_boss_near_the_entrance_is_there_from_the_beginning_and_alone()
    {
        PutBoss(6);
        // This second entry must call nobody, so the count of 1 below is the boss alone.
        Room.EnemySpawnDatas.Add(new((int)EnemyType.Ghoul, new(Start.x + 2, Start.y + 3, 0), "another"));
        Room.ActivateRoom();
        Assert.Equal(1, Room.GetAliveEnemyCount());
    }

    void PutBoss(int distance)
    {
        Play(GameModeType.GoldenGhoul);
        // The spawn list is changed while the room is inactive. The caller has to activate it
        // again for the new boss to count.
        Room.DeactivateRoom();
        CharacterSpawnData old = Room.EnemySpawnDatas[0];
        Room.EnemySpawnDatas[0] = new((int)EnemyType.KingSlime, new(Start.x, Start.y + distance, 0), old.RngObjectKey);
    }

    void Play(GameModeType mode)
    {
        // The mode must be one that the tryout offers, or this loop never ends.
        while (_driver.Find<SpecialMapTryout>().mapName.Value != mode.ToString())
            _driver.Press(Key.N);
        _driver.Run(0.5f);
    }

    void Step(Key way, int times)
    {
        for (int i = 0; i < times; i++)
        {
            _driver.Press(way);
            // Gives one step the time to finish, so that each press is worth one cell.
            _driver.Run(0.35f);
        }
    }
}
