/// <summary>
/// A part of a tile that says what stands on its cell. It is only read there and lies on no object, so it asks the room
/// for all that it needs.
/// </summary>
public interface ITileMark
{
    void Place(Grid cell, RoomController room);
}
