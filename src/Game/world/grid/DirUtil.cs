using System.Numerics;

/// <summary>Turns directions into offsets and vectors.</summary>
public static class DirUtil
{
    const float Diagonal = 0.70710677f;

    public static Vector2Int ToOffset(CardinalDir dir) =>
        dir switch
        {
            CardinalDir.North => new(0, 1),
            CardinalDir.East => new(1, 0),
            CardinalDir.South => new(0, -1),
            CardinalDir.West => new(-1, 0),
            _ => default,
        };

    /// <summary>As <see cref="ToOffset"/>.</summary>
    public static Vector3 ToVector3(CardinalDir dir)
    {
        Vector2Int offset = ToOffset(dir);
        return new(offset.x, offset.y, 0);
    }

    /// <summary>
    /// Turns an offset that is relative to somebody (x to his right, y ahead of him) into one on the grid, for somebody
    /// who faces that way. Facings other than the four sides count as up.
    /// </summary>
    public static Vector2Int Turn(Vector2Int offset, Direction facing) =>
        facing switch
        {
            Direction.Down => new(-offset.x, -offset.y),
            Direction.Left => new(-offset.y, offset.x),
            Direction.Right => new(offset.y, -offset.x),
            _ => offset,
        };

    /// <summary>A vector of length 1; up for <see cref="Direction.Common"/>.</summary>
    public static Vector3 DirectionToVector3(Direction direction) =>
        direction switch
        {
            Direction.Down => new(0, -1, 0),
            Direction.Left => new(-1, 0, 0),
            Direction.Right => new(1, 0, 0),
            Direction.UpLeft => new(-Diagonal, Diagonal, 0),
            Direction.UpRight => new(Diagonal, Diagonal, 0),
            Direction.DownLeft => new(-Diagonal, -Diagonal, 0),
            Direction.DownRight => new(Diagonal, -Diagonal, 0),
            _ => new(0, 1, 0),
        };

    /// <summary>The nearest of the four directions, and <see cref="Direction.Common"/> for none.</summary>
    internal static Direction ConvertInputToDirection(Vector2 value)
    {
        if (value == Vector2.Zero)
            return Direction.Common;
        if (MathF.Abs(value.X) > MathF.Abs(value.Y))
            return value.X > 0 ? Direction.Right : Direction.Left;
        return value.Y > 0 ? Direction.Up : Direction.Down;
    }

    /// <summary>The way from one cell to another, as <see cref="ConvertInputToDirection"/>.</summary>
    internal static Direction WayTo(Grid cell, Grid next) =>
        ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));
}
