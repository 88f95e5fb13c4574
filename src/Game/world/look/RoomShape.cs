/// <summary>Says which cells of a room have ground. (0, 0) is the lower left one.</summary>
/// <param name="isGround">Without it the whole rectangle is ground.</param>
/// <param name="isBare">Nothing stands or lies there but the floor. Without it the whole ground is bare.</param>
public sealed class RoomShape(
    int columns,
    int rows,
    Func<int, int, bool>? isGround = null,
    Func<int, int, bool>? isBare = null
)
{
    public int Columns => columns;
    public int Rows => rows;

    public bool Has(int x, int y) => x >= 0 && y >= 0 && x < columns && y < rows && isGround?.Invoke(x, y) != false;

    public bool IsBare(int x, int y) => Has(x, y) && isBare?.Invoke(x, y) != false;
}
