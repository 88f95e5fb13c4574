using System.Numerics;
using Engine;

/// <summary>
/// Finds cells that the hero can reach, for all that comes to lie there or appears there: things that fly out of a
/// chest or a broken jar, fruits of a blessing, enemies.
/// </summary>
public static class FreeCells
{
    const int FarthestRing = 6,
        Wanted = 16;
    static readonly IReadOnlyList<int> _radii = [1, 2, FarthestRing];
    static readonly IReadOnlyList<Vector2Int> _ways =
    [
        new(0, 1),
        new(1, 0),
        new(0, -1),
        new(-1, 0),
        new(1, 1),
        new(1, -1),
        new(-1, -1),
        new(-1, 1),
    ];

    /// <summary>
    /// Free cells around the middle, but never the middle itself. The near ones come first, always in the same order.
    /// There are fewer than wanted if there is no room for more.
    /// </summary>
    /// <param name="reach">The only cells that may be taken. Without it, all may.</param>
    public static List<Grid> Around(
        Grid middle,
        int wanted,
        int farthest = FarthestRing,
        IReadOnlySet<Grid>? reach = null
    )
    {
        List<Grid> found = [];
        foreach (int radius in _radii)
            if (found.Count < wanted)
                Search(middle, wanted, Math.Min(radius, farthest), found, reach);
        return found;
    }

    /// <summary>
    /// The given place if the hero can reach it; otherwise the nearest one that he can reach, or his own.
    /// </summary>
    public static Vector3 WithinReach(Vector3 place)
    {
        if (
            GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero
            || GridRepository.Instance.CellAt(place) is not { } cell
        )
            return place;
        HashSet<Grid> reach = ReachFrom(hero, cell);
        return reach.Contains(cell) ? place : (Nearest(cell, reach.Where(IsFree)) ?? hero).vector3Pos;
    }

    /// <summary>
    /// Whether the hero knows what stands or lies on the cell and can get to it, also through a wall if he has the
    /// pickaxes for that.
    /// </summary>
    internal static bool CanHeroGetTo(Grid? cell)
    {
        if (cell is null || RoomController.IsGridInClosedSecretZone(cell))
            return false;
        if (Wall.IsPaidFor || GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero)
            return true;
        return ReachFrom(hero, opened: cell).Contains(cell);
    }

    /// <summary>Drops those to which the hero can't walk.</summary>
    public static void DropUnreachable(List<Grid> cells)
    {
        if (cells.Count == 0 || GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero)
            return;
        HashSet<Grid> reach = ReachFrom(hero);
        cells.RemoveAll(cell => !reach.Contains(cell));
    }

    /// <summary>
    /// All cells that a hero can walk to from there. Characters in his way don't count, since they may move, and
    /// neither do things that he can break by hand.
    /// </summary>
    /// <param name="opened">A cell that counts as free, because what stands there is just about to go.</param>
    public static HashSet<Grid> ReachFrom(Grid start, Grid? opened = null)
    {
        HashSet<Grid> reach = [start];
        var open = new Queue<Grid>([start]);
        while (open.TryDequeue(out Grid? from))
            foreach (Vector2Int side in Grid.Sides)
                if (
                    GridRepository.Instance.GetGridAt(from.pos + side) is { IsWalkable: true, IsDoorway: false } next
                    && !reach.Contains(next)
                    && (next == opened || LetsPass(next))
                )
                {
                    reach.Add(next);
                    open.Enqueue(next);
                }
        return reach;
    }

    /// <summary>
    /// A random free cell near the middle. If there is none, the middle itself; if that is taken too, the nearest free
    /// cell behind the walls. If nothing is free at all, it is the middle all the same.
    /// </summary>
    public static Grid PickNear(Grid middle, int farthest = FarthestRing) =>
        Around(middle, Wanted, farthest) is { Count: > 0 } found ? Game.Of<IChance>().Pick(found)
        : IsFree(middle) ? middle
        : FindBehindWalls(middle) ?? middle;

    /// <summary>Something can lie or appear on the cell.</summary>
    public static bool IsFree(Grid? cell) =>
        cell is { IsFree: true, ImpossibleSpawn: false, IsDoorway: false }
        && !RoomController.IsGridInClosedSecretZone(cell);

    static bool LetsPass(Grid cell) =>
        cell.GridEntity is null or Character or GridFeature { BreaksByDash: true }
        && !RoomController.IsGridInClosedSecretZone(cell);

    static void Search(Grid middle, int wanted, int radius, List<Grid> found, IReadOnlySet<Grid>? reach)
    {
        GridRepository cells = GridRepository.Instance;
        var open = new Queue<Grid>([middle]);
        HashSet<Grid> seen = [middle];
        while (open.TryDequeue(out Grid? from))
            foreach (Vector2Int way in _ways)
            {
                if (
                    cells.GetGridAt(from.pos + way) is not { } next
                    || !seen.Add(next)
                    || Distance(middle, next) > radius
                    || !CanEnter(cells, from, next)
                )
                    continue;
                if (!found.Contains(next) && reach?.Contains(next) != false)
                    found.Add(next);
                if (found.Count >= wanted)
                    return;
                open.Enqueue(next);
            }
    }

    /// <summary>
    /// A diagonal step needs a free cell on one of its two sides, or it would lead between two corners.
    /// </summary>
    static bool CanEnter(GridRepository cells, Grid from, Grid next) =>
        IsFree(next)
        && (
            from.x == next.x
            || from.y == next.y
            || IsFree(cells.GetGridAt(next.x, from.y))
            || IsFree(cells.GetGridAt(from.x, next.y))
        );

    static Grid? FindBehindWalls(Grid middle)
    {
        for (int ring = 1; ring <= FarthestRing; ring++)
            if (
                GridQuery.GetMatrixGrids(middle, ring + 1, cell => Distance(middle, cell) == ring && IsFree(cell)) is
                { Count: > 0 } around
            )
                return Nearest(middle, around);
        return null;
    }

    static Grid? Nearest(Grid middle, IEnumerable<Grid> cells) =>
        cells.MinBy(cell => (cell.x - middle.x) * (cell.x - middle.x) + (cell.y - middle.y) * (cell.y - middle.y));

    static int Distance(Grid one, Grid other) => Math.Max(Math.Abs(one.x - other.x), Math.Abs(one.y - other.y));
}
