/// <summary>Whether a cell is near enough to another, by the shape that nearness has.</summary>
public static class ObjectRangeDetector
{
    /// <summary>Clockwise from the upper left. The patterns of <see cref="Custom"/> have this order.</summary>
    public static IReadOnlyList<Vector2Int> Directions8 { get; } =
    [new(-1, 1), new(0, 1), new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, -1), new(-1, 0)];

    /// <summary>In the same row or column.</summary>
    public static bool Plus(Grid? center, Grid? target, int range) =>
        center is not null
        && target is not null
        && range > 0
        && (center.x == target.x || center.y == target.y)
        && Farthest(center, target) <= range;

    /// <summary>Anywhere in the square around the centre.</summary>
    public static bool Circle(Grid? center, Grid? target, int range) =>
        center is not null && target is not null && range > 0 && Farthest(center, target) <= range;

    /// <summary>
    /// On one of the eight rays from the centre, if the pattern has a number other than 0 for that ray.
    /// </summary>
    public static bool Custom(Grid? center, Grid? target, int range, int[]? pattern)
    {
        if (center is null || target is null || range <= 0 || pattern is not { Length: 8 })
            return false;
        int far = Farthest(center, target);
        if (far == 0)
            return true;
        if (far > range)
            return false;
        for (int ray = 0; ray < pattern.Length; ray++)
            if (pattern[ray] != 0 && center.pos + Directions8[ray] * far == target.pos)
                return true;
        return false;
    }

    static int Farthest(Grid center, Grid target) =>
        Math.Max(Math.Abs(target.x - center.x), Math.Abs(target.y - center.y));
}
