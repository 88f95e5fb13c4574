/// <summary>Shortest ways from cell to cell, for characters of any size.</summary>
public static class AStarPathfinder
{
    /// <summary>
    /// With both ends; null when there is none, or none was found within the limit. The goal itself may be taken.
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

    /// <summary>The same into a list of the caller's, for those who ask again and again.</summary>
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
        GridRepository cells = GridRepository.Instance;
        return cells.PathSearch.Find(cells, startGrid, goalGrid, moveType, actor, maxIterations, path);
    }

    public static bool IsAreaPassable(Grid centerGrid, Vector2Int size, MovementType moveType, Character actor)
    {
        foreach (Vector2Int place in new Footprint(centerGrid.pos, size))
            if (GridRepository.Instance.GetGridAt(place)?.IsPassable(moveType, actor) != true)
                return false;
        return true;
    }
}
