/// <summary>
/// Tells which cells an attack can reach, for enemies that consider using it. An attack on the whole room has no cells
/// here: ask <see cref="FullMapAttackRange"/> too.
/// </summary>
public static class AttackRange
{
    public static bool Reaches(IReadOnlyList<RangeModule> ranges, Grid from, Grid target)
    {
        for (int i = 0; i < ranges.Count; i++)
            if (Reaches(ranges[i], from, target, overGaps: false))
                return true;
        return false;
    }

    /// <param name="overGaps">Ignores cells that are missing on the way.</param>
    public static bool Reaches(RangeModule range, Grid from, Grid target, bool overGaps)
    {
        bool turns =
            range.type is RangeType.DirectionalSquare or RangeType.DirectionalCross or RangeType.DirectionalRectangle;
        for (Direction side = Direction.Up; side <= (turns ? Direction.Right : Direction.Up); side++)
            if (Covers(range, from.pos + Turn(range.offset, side), target.pos, overGaps))
                return true;
        return false;
    }

    static bool Covers(RangeModule range, Vector2Int middle, Vector2Int target, bool overGaps)
    {
        Vector2Int way = target - middle;
        return range.type switch
        {
            RangeType.DirectionalSquare or RangeType.WorldSquare => Math.Abs(way.x) <= range.length
                && Math.Abs(way.y) <= range.length,
            RangeType.DirectionalCross or RangeType.WorldCross => (way.x == 0 || way.y == 0)
                && Math.Abs(way.x) + Math.Abs(way.y) <= range.length
                && (overGaps || IsWhole(middle, way)),
            RangeType.DirectionalRectangle or RangeType.WorldRectangle => new Footprint(middle, range.size).Contains(
                target
            ),
            RangeType.FullRow => way.y == 0,
            RangeType.FullColumn => way.x == 0,
            _ => false,
        };
    }

    /// <summary>Whether all cells on the way exist. The arm of a cross ends where one is missing.</summary>
    static bool IsWhole(Vector2Int middle, Vector2Int way)
    {
        var step = new Vector2Int(Math.Sign(way.x), Math.Sign(way.y));
        for (Vector2Int at = middle + step; at != middle + way + step; at += step)
            if (GridRepository.Instance.GetGridAt(at) is null)
                return false;
        return true;
    }

    /// <summary>Turns an offset to that side. For down it is only mirrored, not rotated by a half turn.</summary>
    static Vector2Int Turn(Vector2Int offset, Direction side) =>
        side == Direction.Down ? new(offset.x, -offset.y) : DirUtil.Turn(offset, side);
}
