using Engine;

/// <summary>Places an altar, if chance allows it. A room never has two.</summary>
public sealed class AlterSpawner : Component, ITileMark
{
    public required Template alterPrefab;
    public float spawnChance = 0.7f;

    public void Place(Grid cell, RoomController room)
    {
        if (room.ShouldSpawnAlterSpawner(spawnChance))
            TileResolver.PlaceCopy(alterPrefab, cell, room);
    }
}
