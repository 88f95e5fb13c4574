/*
 * Checks a floor tile that stays a hole until its room is cleared. Lay puts the tile into the room
 * before it is activated; clearing then comes either from the last enemy's death or, without
 * enemies, from entering the room.
 */
using Engine;
using Xunit;

public sealed class SecretFloorTileTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly RoomController _room;

    public SecretFloorTileTests() => _room = _driver.MakeRoom(RoomType.CombatWithSecret);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_is_a_hole_until_the_room_is_cleared()
    {
        SecretFloorTile floor = Lay();
        _room.RegisterSpawnedEnemy(_driver.Put<Enemy>("panic", 1, 1), countTowardsClear: true);
        _room.ActivateRoom();
        // Both sides are checked together: what movement sees in the cell and whether the floor is
        // drawn.
        Assert.Equal(
            (TileCheckResult.EmptyHole, false),
            (_driver[4, 4].CheckTileState(MovementType.Ground).Result, floor.revealRenderer.IsOn)
        );
        _room.SpawnedEnemies[0].HealthSystem.ForceKill();
        Assert.Equal(
            (TileCheckResult.Passable, true),
            (_driver[4, 4].CheckTileState(MovementType.Ground).Result, floor.revealRenderer.IsOn)
        );
    }

    [Fact]
    public void A_room_without_foes_lets_it_down_on_entry()
    {
        SecretFloorTile floor = Lay();
        Assert.False(floor.IsWalkable);
        _room.ActivateRoom();
        // Activating comes first, as on a real entry; the floor must be down once the listeners
        // have been told.
        _room.NotifyRoomEntrySyncListeners();
        Assert.True(floor.IsWalkable);
    }

    SecretFloorTile Lay()
    {
        // The ordinary tile is taken away, so whether the cell can be walked on depends on the
        // secret floor.
        _driver[4, 4].GridTile = null;
        SecretFloorTile floor = _driver
            .Content.Get<Template>("secret-floor")
            .Copy(_room.Object, new(4, 4))
            .Get<SecretFloorTile>();
        Assert.True(floor.Initialize(_driver[4, 4]));
        return floor;
    }
}
