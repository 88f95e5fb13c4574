/// <summary>The ground of a room. Its cells count from 0 at the lower left.</summary>
/// <param name="isGround">Left out, the room fills its rectangle.</param>
public sealed class RoomShape(int columns, int rows, Func<int, int, bool>? isGround = null)
{
    public int Columns => columns;
    public int Rows => rows;

    public bool Has(int x, int y) => x >= 0 && y >= 0 && x < columns && y < rows && isGround?.Invoke(x, y) != false;
}
