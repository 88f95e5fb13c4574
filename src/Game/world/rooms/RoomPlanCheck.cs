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
    /// Within this many cells of the place where the hero begins there are neither foes nor traps, so that he can look
    /// around first. What shoots along a line stands farther away in his.
    /// </summary>
    const int SafeCells = 2,
        SafeCellsInLine = 6;

    const string NoWayOut = "has no way out that the hero can reach";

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
        if (Walk(plan, start, cell => IsTaken(plan, cell), out HashSet<Vector2Int> reached) is { } gap)
            return gap;
        Walk(plan, start, cell => IsTaken(plan, cell) && !GivesWay(plan, cell), out HashSet<Vector2Int> atLast);
        if (cells.Exists(cell => Has<Portal>(plan, cell)) && !atLast.Any(cell => Has<Portal>(plan, cell)))
            return NoWayOut;
        if (cells.FindAll(cell => IsLostThing(plan, cell, atLast)) is [var lost, ..])
            return $"has something at ({lost.x}, {lost.y}) that nobody ever gets to";
        if (type is not (RoomType.Boss or RoomType.Combat or RoomType.CombatNoSecret or RoomType.CombatWithSecret))
            return null;
        // What isn't closed off from the elevator stays dark until somebody finds it, and that would be the whole room.
        Walk(plan, start, cell => !HasGround(plan, cell), out HashSet<Vector2Int> open);
        if (open.Any(cell => IsSecretWay(plan, cell)))
            return "has a golden elevator that no cracked wall closes off";
        if (!reached.Any(cell => Has<Portal>(plan, cell)))
            return NoWayOut;
        if (cells.Exists(cell => IsTrap(plan, cell) && IsNear(cell, SafeCells)))
            return $"has a trap within {SafeCells} cells of where the hero begins";
        if (
            cells.Exists(cell =>
                Has<TrapLauncher>(plan, cell)
                && (cell.x == start.x || cell.y == start.y)
                && IsNear(cell, SafeCellsInLine)
            )
        )
            return "has a trap that shoots at where the hero begins";
        if (cells.Exists(cell => Has<EnemySpawner>(plan, cell) && IsNear(cell, SafeCells)))
            return $"has a foe within {SafeCells} cells of where the hero begins";
        Walk(plan, start, cell => IsTaken(plan, cell) || IsTrap(plan, cell), out HashSet<Vector2Int> safe);
        if (!safe.Any(cell => Has<Portal>(plan, cell)))
            return "has traps on the only way out";
        if (cells.Exists(cell => Has<EnemySpawner>(plan, cell) && !reached.Contains(cell)))
            return "has a place for a foe that the hero can't reach";
        if (cells.FindAll(cell => !IsTaken(plan, cell) && !atLast.Contains(cell)) is [var closed, ..])
            return $"has ground at ({closed.x}, {closed.y}) that nobody ever gets to";
        if (type == RoomType.Boss)
            return reached.Any(cell => Has<EnemyBossSpawner>(plan, cell)) ? null : "has no place for its boss";
        int places = reached.Count(cell => Has<EnemySpawner>(plan, cell));
        return places >= FewestPlaces
            ? null
            : $"needs {FewestPlaces} places for foes that the hero can reach, but has {places}";

        bool IsNear(Vector2Int cell, int cells) =>
            Math.Max(Math.Abs(cell.x - start.x), Math.Abs(cell.y - start.y)) <= cells;
    }

    /// <summary>
    /// Walks from the start to all cells that can be reached. Returns a mistake if the room isn't closed all around,
    /// and otherwise null.
    /// </summary>
    static string? Walk(
        RoomPlan plan,
        Vector2Int start,
        Predicate<Vector2Int> isClosed,
        out HashSet<Vector2Int> reached
    )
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
                if (!isClosed(beside) && reached.Add(beside))
                    next.Enqueue(beside);
            }
        }
        return null;
    }

    /// <summary>A thing that the hero can't touch, even when he has broken all that breaks.</summary>
    static bool IsLostThing(RoomPlan plan, Vector2Int cell, HashSet<Vector2Int> atLast) =>
        !atLast.Contains(cell)
        && (
            Has<ChapterGridFeatureSpawner>(plan, cell)
            || Has<AlterSpawner>(plan, cell)
            || plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<GridFeature>() is IInteractable)
        )
        && !Grid.Sides.Any(side => atLast.Contains(cell + side));

    /// <summary>
    /// A cracked wall, a pot or a box, a totem whose wave will be over, or a bridge that comes down once the room is
    /// cleared.
    /// </summary>
    static bool GivesWay(RoomPlan plan, Vector2Int cell) =>
        Has<SecretFloorTile>(plan, cell)
        || Has<WaveMonsterTotem>(plan, cell)
        || plan.TilesAt(cell.x, cell.y)
            .Any(tile => tile.Get<GridFeature>() is { FeatureBreakType: not BreakType.UnBreakable })
        || plan.TilesAt(cell.x, cell.y)
            .Any(tile =>
                tile.Get<ChapterTileSpawner>() is { objectType: ThemedObjectType.FenceHor }
                || tile.Get<ChapterGridFeatureSpawner>()
                    is { gridFeatureType: GridFeatureType.Pot or GridFeatureType.Box }
            );

    static bool IsTrap(RoomPlan plan, Vector2Int cell) =>
        Has<Trap>(plan, cell) || Has<TrapLauncher>(plan, cell) || Has<SawRedirector>(plan, cell);

    static bool IsSecretWay(RoomPlan plan, Vector2Int cell) =>
        plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<Portal>() is { Type: PortalType.ToSpecificFloor });

    /// <summary>The cell has no ground, is a part of the wall, or is occupied by something.</summary>
    static bool IsTaken(RoomPlan plan, Vector2Int cell) =>
        !HasGround(plan, cell)
        || Has<ChapterGridFeatureSpawner>(plan, cell)
        || Has<AlterSpawner>(plan, cell)
        || Has<GridFeature>(plan, cell);

    /// <summary>Neither a hole nor a part of the wall. Something may stand there.</summary>
    static bool HasGround(RoomPlan plan, Vector2Int cell)
    {
        List<ChapterTileSpawner> ground =
        [
            .. plan.TilesAt(cell.x, cell.y)
                .Select(static tile => tile.Get<ChapterTileSpawner>())
                .OfType<ChapterTileSpawner>(),
        ];
        return (ground.Count > 0 || Has<Floor>(plan, cell))
            && ground.TrueForAll(static tile => tile.objectType == ThemedObjectType.Floor);
    }

    static bool Has<T>(RoomPlan plan, Vector2Int cell)
        where T : class => plan.TilesAt(cell.x, cell.y).Any(tile => tile.Get<T>() is not null);
}
