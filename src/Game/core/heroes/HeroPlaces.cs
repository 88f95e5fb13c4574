using System.Numerics;

/// <summary>Where a hero can stand.</summary>
static class HeroPlaces
{
    const int SearchRadius = 3;

    /// <summary>Finds the cell at that place, or the nearest free one around it. Null if all are taken.</summary>
    /// <param name="hero">Who is to stand there. The cell that he is on now counts as free.</param>
    public static Grid? Near(Vector3 place, Player? hero = null)
    {
        GridRepository cells = GridRepository.Instance;
        if (cells.GetGridAt(place) is not { } middle)
            return null;
        if (IsFree(middle, hero))
            return middle;
        Grid? nearest = null;
        for (int x = middle.x - SearchRadius; x <= middle.x + SearchRadius; x++)
        for (int y = middle.y - SearchRadius; y <= middle.y + SearchRadius; y++)
            if (
                cells.GetGridAt(x, y) is { } cell
                && IsFree(cell, hero)
                && (nearest is null || StepsTo(cell) < StepsTo(nearest))
            )
                nearest = cell;
        return nearest;

        int StepsTo(Grid cell) => cells.GetManhattanDistance(middle, cell);
    }

    static bool IsFree(Grid cell, Player? hero) =>
        cell.IsWalkable && (cell.GridEntity is not { } there || there == hero);
}
