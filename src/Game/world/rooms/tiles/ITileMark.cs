/// <summary>
/// A component of a tile's template that says what to place on the cell. The tile itself never becomes an object in the
/// scene, so the component has only the room to work with.
/// </summary>
public interface ITileMark
{
    void Place(Grid cell, RoomController room);
}
