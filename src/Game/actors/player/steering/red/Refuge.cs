using Engine;

/// <summary>
/// Says which cells save a hero who stands in the red: for a step that he takes now those that are in no danger
/// (<see cref="IsAt"/>), and for a press those that were in none when the player saw them (<see cref="FirstSafe"/>).
/// Another danger that he has to leave needs no rule here: it shows a <see cref="DangerArea"/>, and its blow spares
/// whoever counts as gone (<see cref="StepsOut"/>).
/// </summary>
static class Refuge
{
    /// <summary>
    /// Whether the hero can step there now, and is safe then. Fences don't count: they stand only where no red lies.
    /// </summary>
    public static bool IsAt(Grid? cell) => cell is { IsFree: true } && !Red.Endangers(cell);

    /// <summary>
    /// That goal if a press there saves the hero, or else a cell beside him that leads nearer to it; null for none.
    /// </summary>
    public static Grid? Towards(Grid goal, Grid cell, Glance glance) =>
        FirstSafe(CellsTowards(goal, cell, glance), glance);

    /// <summary>
    /// The cells on which a press towards that goal may save the hero, as far as the player saw who stands there: the
    /// goal, unless it is further away than one press counts, and then those beside him that lead nearer to it.
    /// </summary>
    public static Grid[] CellsTowards(Grid goal, Grid cell, Glance glance)
    {
        // He may have to step there at once, so those that are in no danger come first.
        IEnumerable<Grid> nearer = CellsBeside(cell)
            .Where(next => next.StepsTo(goal) < cell.StepsTo(goal))
            .OrderBy(Red.Endangers);
        return [.. (IsNear(goal, cell) ? nearer.Prepend(goal) : nearer).Where(glance.MayHaveSeenFree)];
    }

    /// <summary>
    /// The first of these cells that saves a hero whom the player has sent there; null for none. Bosses follow up a
    /// blow: just as it lands, the cells to which people flee turn red. That takes no flight back, since there is time
    /// to leave them, too.
    /// </summary>
    public static Grid? FirstSafe(Grid[] cells, Glance glance)
    {
        foreach (Grid cell in cells)
            if (!Red.IsHitting(cell) && !glance.SawRed(cell))
                return cell;
        return null;
    }

    /// <summary>Whether the hero could also step aside from there, and is safe then.</summary>
    public static bool IsBeside(Grid cell) => CellsBeside(cell).Any(IsAt);

    /// <summary>The player hasn't chosen these, so none is a trap or leads into another room.</summary>
    static IEnumerable<Grid> CellsBeside(Grid cell)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(cell.pos + side) is { IsTrapped: false, IsDoorway: false } next)
                yield return next;
    }

    /// <summary>
    /// Whether two steps at most lead there. They may lead through more of the red, just as two taps may.
    /// </summary>
    static bool IsNear(Grid goal, Grid cell)
    {
        if (goal.StepsTo(cell) == 1)
            return true;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side) is { IsFree: true } beside
                && beside.StepsTo(goal) == 1
            )
                return true;
        return false;
    }
}
