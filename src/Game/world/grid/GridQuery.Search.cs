using System.Numerics;
using Engine;

/// <summary>Finds cells relative to where somebody faces and the nearest free cell, and says who sees whom.</summary>
public static partial class GridQuery
{
    /// <summary>As <see cref="GetGridFromLocalOffset"/>, but null for facings other than the four sides.</summary>
    public static Grid? GetLocalDirectionalGrid(Grid? standardGrid, Vector2Int offset, Direction localDirection) =>
        IsSide(localDirection) ? GetGridFromLocalOffset(standardGrid, localDirection, offset) : null;

    /// <param name="localOffset">Turned by <see cref="DirUtil.Turn"/>.</param>
    public static Grid? GetGridFromLocalOffset(Grid? startGrid, Direction facingDirection, Vector2Int localOffset) =>
        startGrid is null
            ? null
            : GridRepository.Instance.GetGridAt(startGrid.pos + DirUtil.Turn(localOffset, facingDirection));

    /// <summary>
    /// The nearest cell on which somebody can stand, even behind walls or holes. Reservations don't count.
    /// </summary>
    public static Grid? GetAvailableGridAround(Grid? centerGrid, int maxSearchRange, Predicate<Grid>? condition = null)
    {
        if (centerGrid is null || IsFree(centerGrid, condition))
            return centerGrid;
        List<Grid> ring = [centerGrid],
            next = [];
        HashSet<Grid> seen = [centerGrid];
        for (int range = 1; range <= maxSearchRange; range++)
        {
            foreach (Grid from in ring)
            foreach (Vector2Int side in Grid.Sides)
            {
                if (GridRepository.Instance.GetGridAt(from.pos + side) is not { } grid || !seen.Add(grid))
                    continue;
                if (IsFree(grid, condition))
                    return grid;
                next.Add(grid);
            }
            (ring, next) = (next, ring);
            next.Clear();
        }
        return null;
    }

    /// <summary>
    /// Whether a straight line between the middles of the two cells is free. What stands on these two cells doesn't
    /// block it; a corner that it touches on the way does.
    /// </summary>
    public static bool HasLineOfSight(Grid? fromGrid, Grid? toGrid)
    {
        if (fromGrid is null || toGrid is null)
            return false;
        return fromGrid == toGrid
            || !Game.Current.Contacts.IsSightBlocked(
                new Vector2(fromGrid.x, fromGrid.y),
                new Vector2(toGrid.x, toGrid.y),
                fromGrid.GridEntity?.Object,
                toGrid.GridEntity?.Object
            );
    }

    static bool IsFree(Grid grid, Predicate<Grid>? condition) =>
        !grid.HasMainObject() && grid.IsWalkable && condition?.Invoke(grid) != false;
}
