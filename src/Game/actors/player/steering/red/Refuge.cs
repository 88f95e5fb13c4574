using Engine;

/// <summary>
/// Says which cells save a hero who stands in the red: those that are in no danger (<see cref="Red.Endangers"/>), or
/// weren't for whoever is on his way already (<see cref="WasSafe"/>). All else here only says whether he gets there.
/// Another danger that he has to leave needs no rule: it shows a <see cref="DangerArea"/>.
/// </summary>
/// <remarks>
/// Which to ask depends on the moment: for a step that he takes now <see cref="IsAt"/>, for a press that isn't over yet
/// <see cref="Towards"/>. Afterwards <see cref="Flight"/> keeps the <see cref="CellsTowards"/> the goal, and asks
/// <see cref="WasSafe"/> of them once the blow lands.
/// </remarks>
static class Refuge
{
    /// <summary>
    /// Whether a press to get there counts as a flight. Bosses follow up a blow: just as it lands, the cells to which
    /// people flee turn red. That takes no flight back, since there is time to leave them, too.
    /// </summary>
    public static bool WasSafe(Grid cell, Glance glance) => !Red.IsHitting(cell) && !glance.SawRed(cell);

    /// <summary>Whether the hero can step there now, and is safe then.</summary>
    public static bool IsAt(Grid? cell) => cell is { IsFree: true } && !Red.Endangers(cell);

    /// <summary>
    /// That goal if a press there saves the hero, or else a cell beside him that leads nearer to it; null for none.
    /// </summary>
    public static Grid? Towards(Grid goal, Grid cell, Glance glance) =>
        CellsTowards(goal, cell)
            .FirstOrDefault(next =>
                glance.MayHaveSeenFree(next) && WasSafe(next, glance) && (next == goal || !Red.Endangers(next))
            );

    /// <summary>
    /// The cells on which a press towards that goal may save the hero: the goal, unless it is further away than one
    /// press counts, and then those beside him that lead nearer to it.
    /// </summary>
    public static IEnumerable<Grid> CellsTowards(Grid goal, Grid cell)
    {
        if (IsNear(goal, cell))
            yield return goal;
        foreach (Grid next in CellsBeside(cell))
            if (next.StepsTo(goal) < cell.StepsTo(goal))
                yield return next;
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
