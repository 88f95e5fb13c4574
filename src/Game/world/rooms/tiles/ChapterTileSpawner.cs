using Engine;

/// <summary>Places a piece of the room itself, such as floor or wall, as it looks in the stage.</summary>
public sealed class ChapterTileSpawner : Component, ITileMark
{
    public required ThemedObjectType objectType;

    public void Place(Grid cell, RoomController room) => ThemedPiece.Place(objectType, cell, room);
}
