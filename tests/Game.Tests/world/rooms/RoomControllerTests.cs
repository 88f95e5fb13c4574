/*
 * Takes rooms through their life: building, entering, fighting, clearing, leaving and cleaning up.
 * The constructor lays a run of two rooms and collects the enemy counts that are reported; Enter
 * builds one of the rooms and makes it the current one. The tests then fell enemies with ForceKill
 * and look at IsCleared, the portals, the pool and the listeners. Whether a room clears depends on
 * its living enemies and also on spawns that were announced but haven't come, and several tests
 * set one against the other.
 */
using Engine;
using Xunit;

public sealed class RoomControllerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly List<int> _counts = [];

    public RoomControllerTests()
    {
        // Enter picks by position, 0 for the fight and 1 for the boss, so this order has to stay.
        _driver.Manager<StageManager>().LayRun(new StageData(1, [RoomType.CombatNoSecret, RoomType.Boss], 1));
        // Subscribed before any room is entered, so that the count of the first spawns is in the
        // list too.
        EventManager.Instance.OnEnemyCountChanged += _counts.Add;
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_room_shuts_while_its_foes_live_and_opens_with_the_last_of_them()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        Portal way = PutPortal(room);
        int cleared = 0;
        room.onRoomCleared += () => cleared++;
        int foes = room.GetAliveEnemyCount();
        Assert.InRange(foes, 2, 3);
        Assert.Equal((false, true, false), (room.IsCleared, room.HasLivingEnemies, way.IsOpen));
        foreach (Enemy foe in room.SpawnedEnemies.ToArray())
        {
            // Asked before each kill, the last one included: a single living foe keeps the way
            // shut.
            Assert.Equal((0, false), (cleared, way.IsOpen));
            foe.HealthSystem.ForceKill();
        }
        Assert.Equal((true, 1, true), (room.IsCleared, cleared, way.IsOpen));
        // With 3 foes the list must read 3, 2, 1, 0: one report for the entry and one for each
        // death.
        Assert.Equal([foes, .. Enumerable.Range(0, foes).Reverse()], _counts);

        room.DeactivateRoom();
        // Locked by hand, so that only the activation can have opened it afterwards. A room
        // already won must open its ways again without raising onRoomCleared a second time or
        // calling new foes.
        way.Lock();
        room.ActivateRoom();
        Assert.Equal((true, 1, true, 0), (room.IsCleared, cleared, way.IsOpen, room.SpawnedEnemies.Count));
    }

    /// <summary>A body may come back from the pool within the same fight.</summary>
    [Fact]
    public void A_foe_in_the_body_of_a_fallen_one_holds_the_room_too()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        Enemy fallen = Call();
        fallen.HealthSystem.ForceKill();
        // The fallen body has to be inactive before the next call can get the same one from the
        // pool.
        _driver.StepUntil(() => !fallen.Object.IsActive, maxSeconds: 5);
        Enemy risen = Call();
        Assert.Same(fallen, risen);
        foreach (Enemy foe in room.SpawnedEnemies.Where(foe => foe != risen).ToArray())
            foe.HealthSystem.ForceKill();
        // If the room still took this body for a fallen one, it would be cleared by now.
        Assert.Equal((false, 1), (room.IsCleared, room.GetAliveEnemyCount()));
        risen.HealthSystem.ForceKill();
        Assert.True(room.IsCleared);

        Enemy Call()
        {
            Assert.True(room.SpawnEnemyAtRandom(EnemyType.VampireBat));
            // Relies on the newest enemy being the last in the list.
            return room.SpawnedEnemies[^1];
        }
    }

    /// <summary>Altars and bridges wait for it, and the save.</summary>
    [Fact]
    public void Whoever_listens_to_a_room_and_fails_keeps_nobody_from_hearing()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        bool isHeard = false,
            isEntered = false;
        // The failing handler is added before the working one, here and for the entry below, so
        // the second hears something only if the first one's exception is caught between them.
        room.onRoomCleared += static () => throw new InvalidOperationException("It fails.");
        room.onRoomCleared += () => isHeard = true;
        new SceneObject("Failing", room.Object).Add(
            new EntryListener { Entered = static () => throw new IOException() }
        );
        new SceneObject("Listening", room.Object).Add(new EntryListener { Entered = () => isEntered = true });
        room.NotifyRoomEntrySyncListeners();
        FellAll(room);
        Assert.Equal((true, true), (isEntered, isHeard));
        // One error comes from the entry and one from the clearing: a failure is logged, not lost.
        Assert.Equal(2, _driver.Log.Errors.Count);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_room_that_is_left_in_a_fight_gives_all_back_and_is_not_won()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        int foes = room.GetAliveEnemyCount();
        room.DeactivateRoom();
        // What the pool has lent out while the room is inactive. Leaving the second fight must
        // bring it back to exactly this number.
        int outstanding = _driver.Game.Pool.Outstanding;
        room.ActivateRoom();
        // A foe can bring more than himself, such as an aura.
        Assert.InRange(_driver.Game.Pool.Outstanding, outstanding + foes, int.MaxValue);
        RoomController.EnemySpawnReservation? awaited = room.ReserveEnemySpawns(1, allowForceClear: true);
        room.DeactivateRoom();
        // The reservation outlives the fight it was made for. Completing it late must not clear
        // the room that was left.
        room.CompleteSpawnReservation(awaited);
        Assert.Equal(
            (false, 0, outstanding),
            (room.IsCleared, room.SpawnedEnemies.Count, _driver.Game.Pool.Outstanding)
        );
        room.ActivateRoom();
        Assert.Equal((false, foes), (room.IsCleared, room.GetAliveEnemyCount()));
    }

    /// <summary>
    /// Neither reservation is ever completed. With allowForceClear the last death clears the room
    /// at once; without it the room is still held after 0.95 seconds and clear after 1.05.
    /// </summary>
    [Theory]
    [InlineData(true, 0f)]
    [InlineData(false, 1f)]
    public void Announced_foes_hold_a_room_for_a_second_at_most(bool allowForceClear, float seconds)
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        room.ReserveEnemySpawns(2, allowForceClear);
        FellAll(room);
        if (seconds > 0)
        {
            _driver.Run(seconds - 0.05f);
            Assert.False(room.IsCleared);
            _driver.Run(0.1f);
        }
        Assert.True(room.IsCleared);
    }

    [Fact]
    public void Whoever_calls_foes_holds_a_room_as_long_as_he_stands()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        var summoner = new SceneObject("Summoner", room.Object);
        summoner.Add(new Summoner());
        // The same reservation lets the room clear at once in the test above. Here the summoner
        // makes the difference.
        RoomController.EnemySpawnReservation announced = room.ReserveEnemySpawns(2, allowForceClear: true);
        FellAll(room);
        _driver.Run(0.5f);
        Assert.False(room.IsCleared);
        summoner.IsOn = false;
        room.CompleteSpawnReservation(announced);
        Assert.True(room.IsCleared);
    }

    [Fact]
    public void A_cleared_room_costs_no_memory()
    {
        _driver.Put<Player>("warrior", 1, 1);
        RoomController room = Enter(RoomType.CombatNoSecret);
        FellAll(room);
        // Lets whatever the clearing sets off run out, so that only the quiet room is measured.
        _driver.Run(4);
        Assert.True(room.IsCleared);
        Assert.Equal(0, Garbage.Of(() => _driver.Run(1)));
    }

    [Fact]
    public void Things_that_the_room_was_built_with_keep_their_cells_and_dropped_ones_go()
    {
        RoomController room = Enter(RoomType.CombatNoSecret);
        // The cell has to be empty at first, since the cover counts below include nothing but the
        // portal and the coin.
        Grid cell = room.GetWalkableGridTiles()
            .Select(tile => tile.ThisGrid)
            .First(grid => grid is { GridCovers.Count: 0 } && !grid.HasMainObject());
        Portal way = PutPortal(room);
        TileResolver.InitializeGridComponents(way.Object, cell, room);
        ItemEntity dropped = ItemEntity.Drop(_driver.Content.Get<Item>("GoldCoin"), room, cell.vector3Pos, "key");
        Assert.Equal((dropped, 2), (Assert.Single(room.SpawnedTrackedItems), cell.GridCovers.Count));
        // Leaving takes away the tracked item but not the portal, which belongs to the room. Only
        // CleanupGridRefs empties the cell and takes its tile.
        room.DeactivateRoom();
        Assert.Equal((0, way), (room.SpawnedTrackedItems.Count, Assert.Single(cell.GridCovers)));
        room.CleanupGridRefs();
        Assert.Equal((0, null), (cell.GridCovers.Count, cell.GridTile));
    }

    /// <summary>A room may have several places for altars.</summary>
    [Fact]
    public void A_room_has_one_altar()
    {
        RoomController room = Enter(RoomType.Boss);
        // The same question is asked three times and only the first gets a yes, so asking changes
        // the room's state.
        Assert.Equal([true, false, false], Enumerable.Range(0, 3).Select(_ => room.ShouldSpawnAlterSpawner(1)));
    }

    /// <summary>
    /// Any type but Boss gets room 0, while the layout is drawn for the type given. Pass only the
    /// two types laid in the constructor, or room and layout won't match.
    /// </summary>
    RoomController Enter(RoomType type)
    {
        StageManager stages = _driver.Manager<StageManager>();
        Room room = stages.GetRoom(type == RoomType.Boss ? 1 : 0);
        // The layout is drawn at random, so a test should ask the room for its number of foes
        // instead of expecting a fixed one.
        RoomController built = RoomController.Build(
            room,
            DataManager.Instance.RoomDB.GetRandomRoomEntry(StageType.Prison, type)
        );
        GameManager.Instance.EnterRoom(built);
        return built;
    }

    static void FellAll(RoomController room)
    {
        // Goes through a copy, because a death may change the list during the loop.
        foreach (Enemy foe in room.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
    }

    static Portal PutPortal(RoomController room)
    {
        Portal portal = new SceneObject("Way", room.Object).Add(new Portal());
        // The room opens the ways in this list when it clears, so a portal that is merely placed
        // under its object is not enough.
        room.portals.Add(portal);
        return portal;
    }

    /// <summary>
    /// Has no behaviour of its own: the interface on an active object in the room is enough to hold
    /// it.
    /// </summary>
    sealed class Summoner : Component, ISummonsEnemies;

    sealed class EntryListener : Component, IRoomEntrySyncListener
    {
        /// <summary>
        /// Lets one type serve both as the listener that throws and as the one that takes note.
        /// </summary>
        public required Action Entered { get; init; }

        public void HandleRoomEntered(RoomController roomController, Room room) => Entered();
    }
}
