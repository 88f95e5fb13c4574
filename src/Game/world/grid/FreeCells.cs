using Engine;

/// <summary>Where things that burst out of something can lie, so that the hero can come to them.</summary>
public static class FreeCells
{
    const int FarthestRing = 6,
        Wanted = 16;
    static readonly IReadOnlyList<int> _radii = [1, 2, 6];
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
    /// Always in the same order, the near ones first; fewer if there is no room for more. Never the middle itself.
    /// </summary>
    public static List<Grid> Around(Grid middle, int wanted, int farthest = FarthestRing)
    {
        List<Grid> found = [];
        foreach (int radius in _radii)
            if (found.Count < wanted)
                Search(middle, wanted, Math.Min(radius, farthest), found);
        return found;
    }

    /// <summary>One of those around. Hemmed in, the middle itself, or the nearest cell behind the walls.</summary>
    public static Grid PickNear(Grid middle, int farthest = FarthestRing) =>
        Around(middle, Wanted, farthest) is { Count: > 0 } found ? Game.Of<IChance>().Pick(found)
        : IsFree(middle) ? middle
        : FindBehindWalls(middle) ?? middle;

    static void Search(Grid middle, int wanted, int radius, List<Grid> found)
    {
        GridRepository cells = GridRepository.Instance;
        var open = new Queue<Grid>([middle]);
        HashSet<Grid> seen = [middle];
        while (found.Count < wanted && open.TryDequeue(out Grid? from))
            foreach (Vector2Int way in _ways)
            {
                if (
                    cells.GetGridAt(from.pos + way) is not { } next
                    || !seen.Add(next)
                    || Distance(middle, next) > radius
                    || !CanEnter(cells, from, next)
                )
                    continue;
                if (!found.Contains(next))
                    found.Add(next);
                if (found.Count >= wanted)
                    return;
                open.Enqueue(next);
            }
    }

    /// <summary>Things slide past a corner only where one side of it is free.</summary>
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
                return around.MinBy(cell =>
                    (cell.x - middle.x) * (cell.x - middle.x) + (cell.y - middle.y) * (cell.y - middle.y)
                );
        return null;
    }

    public static bool IsFree(Grid? cell) =>
        cell is { IsFree: true, ImpossibleSpawn: false, IsDoorway: false }
        && !RoomController.IsGridInClosedSecretZone(cell);

    static int Distance(Grid one, Grid other) => Math.Max(Math.Abs(one.x - other.x), Math.Abs(one.y - other.y));
}
