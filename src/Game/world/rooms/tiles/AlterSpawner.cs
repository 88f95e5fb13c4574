using Engine;

/// <summary>An altar may stand here. A room never has two.</summary>
public sealed class AlterSpawner : Component, ITileMark
{
    public Template? alterPrefab;
    public float spawnChance = 0.7f;

    public void Place(Grid cell, RoomController room)
    {
        if (alterPrefab is { } altar && room.ShouldSpawnAlterSpawner(spawnChance))
            TileResolver.PlaceCopy(altar, cell, room);
    }
}
