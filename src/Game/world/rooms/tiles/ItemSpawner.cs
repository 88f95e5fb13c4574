using Engine;

/// <summary>Places an item. Once it was picked up, it doesn't come back with the room.</summary>
public sealed class ItemSpawner : Component, ITileMark
{
    public required Item itemToSpawn;

    public void Place(Grid cell, RoomController room)
    {
        string key = RoomRngKeyUtility.BuildGridObjectKey(room.roomData, "floor_item", cell.pos);
        if (!room.IsObjectConsumed(key))
            ItemEntity.Drop(itemToSpawn, room, cell.vector3Pos, key).EnableConsumedMarkingOnPickup();
    }
}
