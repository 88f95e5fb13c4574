/// <summary>Cells that an attack can reach, all lengths in cells.</summary>
public sealed class RangeModule
{
    public required RangeType type;
    public Vector2Int offset;
    public int length;
    public Vector2Int size;
}

public enum RangeType
{
    DirectionalSquare = 0,
    DirectionalCross = 1,
    DirectionalRectangle = 2,
    WorldSquare = 3,
    WorldCross = 4,
    WorldRectangle = 5,
    FullRow = 6,
    FullColumn = 7,
    FullMap = 8,
}
