/// <summary>A side of a cell.</summary>
public enum CardinalDir
{
    None = -1,
    North = 0,
    East = 1,
    South = 2,
    West = 3,
}
