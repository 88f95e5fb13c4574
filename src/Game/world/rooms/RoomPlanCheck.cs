/// <summary>
/// Finds mistakes in the plans of rooms, so that no player ever gets into a room that he can't leave.
/// </summary>
public static class RoomPlanCheck
{
    /// <summary>
    /// More than the enemies that most stages have, so that they stand in different places each time.
    /// </summary>
    const int FewestPlaces = 7;

    /// <summary>
    /// Within this many cells of the place where the hero begins there are no traps, so that he can look around first.
    /// </summary>
    const int SafeCells = 2;

    /// <summary>What is wrong with the plan; null for a good one.</summary>
    public static string? MistakeOf(RoomPlan plan, RoomType type)
    {
        List<Vector2Int> cells =
        [
            .. from y in Enumerable.Range(0, plan.Rows)
            from x in Enumerable.Range(0, plan.Columns)
            select new Vector2Int(x, y),
        ];
        if (cells.FindAll(cell => Has<PlayerSpawner>(plan, cell)) is not [var start] || IsTaken(plan, start))
            return "needs one free place where the hero begins";
        if (Walk(plan, start, isTrapClosed: false, out HashSet<Vector2Int> reached) is { } open)
            return open;
        if (type is not (RoomType.Boss or RoomType.Combat or RoomType.CombatNoSecret or RoomType.CombatWithSecret))
            return null;
        if (!reached.Any(cell => Has<Portal>(plan, cell)))
            return "has no way out that the hero can reach";
        if (
            cells.Exists(cell =>
                IsTrap(plan, cell) && Math.Max(Math.Abs(cell.x - start.x), Math.Abs(cell.y - start.y)) <= SafeCells
            )
        )
            return $"has a trap within {SafeCells} cells of where the hero begins";
        Walk(plan, start, isTrapClosed: true, out HashSet<Vector2Int> safe);
        if (!safe.Any(cell => Has<Portal>(plan, cell)))
            return "has traps on the only way out";
        if (type == RoomType.Boss)
            return reached.Any(cell => Has<EnemyBossSpawner>(plan, cell)) ? null : "has no place for its boss";
        int places = reached.Count(cell => Has<EnemySpawner>(plan, cell));
        return places >= FewestPlaces
            ? null
            : $"needs {FewestPlaces} places for foes that the hero can reach, but has {places}";
    }

    /// <summary>
    /// Walks from the start to all cells that can be reached. Returns a mistake if the room isn't closed all around,
    /// and otherwise null.
    /// </summary>
    static string? Walk(RoomPlan plan, Vector2Int start, bool isTrapClosed, out HashSet<Vector2Int> reached)
    {
        reached = [start];
        var next = new Queue<Vector2Int>(reached);
        while (next.TryDequeue(out Vector2Int cell))
        {
            // A portal leads out through the wall, so nothing needs to close it from behind.
            if (Has<Portal>(plan, cell))
                continue;
            foreach (Vector2Int side in Grid.Sides)
            {
                Vector2Int beside = cell + side;
                if (beside.x < 0 || beside.y < 0 || beside.x >= plan.Columns || beside.y >= plan.Rows)
                    return $"is open at ({cell.x}, {cell.y})";
                if (!IsTaken(plan, beside) && !(isTrapClosed && IsTrap(plan, beside)) && reached.Add(beside))
                    next.Enqueue(beside);
            }
        }
        return null;
    }

    static bool IsTrap(RoomPlan plan, Vector2Int cell) =>
        Has<Trap>(plan, cell) || Has<TrapLauncher>(plan, cell) || Has<SawRedirector>(plan, cell);

    /// <summary>The cell has no ground, is a part of the wall, or is occupied by something.</summary>
    static bool IsTaken(RoomPlan plan, Vector2Int cell)
    {
        List<ChapterTileSpawner> ground =
        [
            .. plan.TilesAt(cell.x, cell.y)
                .Select(static tile => tile.Get<ChapterTileSpawner>())
                .OfType<ChapterTileSpawner>(),
        ];
        return ground.Count == 0
            || ground.Exists(static tile => tile.objectType != ThemedObjectType.Floor)
            || Has<ChapterGridFeatureSpawner>(plan, cell)
            || Has<AlterSpawner>(plan, cell)
            || Has<GridFeature>(plan, cell);
    }

    static bool Has<T>(RoomPlan plan, Vector2Int cell)
        where T : class => plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<T>() is not null);
}
