/// <summary>Finds shortest ways from cell to cell, for characters of any size.</summary>
public static class AStarPathfinder
{
    /// <summary>
    /// The path, including the first and the last cell; null when none was found within the limit. The goal may be
    /// occupied.
    /// </summary>
    public static List<Grid>? FindPath(
        Grid startGrid,
        Grid goalGrid,
        MovementType moveType,
        Character actor,
        int maxIterations
    )
    {
        List<Grid> path = [];
        return FindPath(startGrid, goalGrid, moveType, actor, maxIterations, path) ? path : null;
    }

    /// <summary>Writes the path into the caller's own list, for callers who ask again and again.</summary>
    public static bool FindPath(
        Grid startGrid,
        Grid goalGrid,
        MovementType moveType,
        Character actor,
        int maxIterations,
        List<Grid> path
    )
    {
        path.Clear();
        return GridRepository.Instance.AStarSearch.Find(startGrid, goalGrid, moveType, actor, maxIterations, path);
    }

    public static bool IsAreaPassable(Grid centerGrid, Vector2Int size, MovementType moveType, Character actor)
    {
        foreach (Vector2Int place in new Footprint(centerGrid.pos, size))
            if (GridRepository.Instance.GetGridAt(place)?.IsPassable(moveType, actor) != true)
                return false;
        return true;
    }
}
