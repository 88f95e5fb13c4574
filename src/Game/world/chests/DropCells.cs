using Engine;

/// <summary>Where things land that fly out of a chest: the nearest free cells that can be walked to, always in the same order.</summary>
public static class DropCells
{
    static readonly IReadOnlyList<int> _radii = [1, 2, 6];

    static readonly IReadOnlyList<Vector2Int> _ways = [new(0, 1), new(1, 0), new(0, -1), new(-1, 0), new(1, 1), new(1, -1), new(-1, -1), new(-1, 1)];

    /// <summary>Fewer when there is no more room.</summary>
    public static List<Grid> Find(Grid? centre, int count)
    {
        List<Grid> found = [];
        if (centre is null || GridRepository.Instance is not { } cells) return found;
        foreach (int radius in _radii)
            if (found.Count < count) Search(cells, centre, radius, count, found);
        return found;
    }

    public static bool IsFree(Grid? cell) => cell is { ReservedBy: null } && !cell.HasMainObject() && CanHold(cell);

    /// <summary>Whoever may stand there.</summary>
    public static bool CanHold(Grid? cell) => cell is { ImpossibleSpawn: false, IsWalkable: true, GridEntity: not ElevatorGridEntity } && !cell.GridCovers.Any(cover => cover is Portal);

    static void Search(GridRepository cells, Grid centre, int radius, int count, List<Grid> found)
    {
        HashSet<Grid> seen = [centre];
        var next = new Queue<Grid>([centre]);
        while (found.Count < count && next.TryDequeue(out Grid? from))
            foreach (Vector2Int way in _ways)
            {
                if (cells.GetGridAt(from.pos + way) is not { } cell || !seen.Add(cell)) continue;
                if (Math.Max(Math.Abs(cell.x - centre.x), Math.Abs(cell.y - centre.y)) > radius || !IsFree(cell)) continue;
                // Not through the gap between two corners.
                if (way.x != 0 && way.y != 0 && !IsFree(cells.GetGridAt(cell.x, from.y)) && !IsFree(cells.GetGridAt(from.x, cell.y))) continue;
                if (!found.Contains(cell)) found.Add(cell);
                if (found.Count == count) return;
                next.Enqueue(cell);
            }
    }
}
