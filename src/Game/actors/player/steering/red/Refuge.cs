using Engine;

/// <summary>Finds the cells that save a hero who stands in the red.</summary>
static class Refuge
{
    public static Grid? FreeAhead(Grid cell, Direction way) =>
        Character.Ahead(cell, way) is { IsFree: true } next ? next : null;

    /// <summary>Whether a single step that way leads to a safe cell.</summary>
    public static bool IsAhead(Grid cell, Direction way) => FreeAhead(cell, way) is { } next && !Red.Endangers(next);

    /// <summary>
    /// Whether that cell is free, or was as far as the player saw when he pressed. Whoever strikes the foe there
    /// already doesn't want to go there.
    /// </summary>
    public static bool IsOpen(Grid cell, Glance glance) =>
        cell.IsFree || !Game.Own<HeroBlows>().IsStillStrikingOn(cell) && glance.MissedFoe(cell);

    /// <summary>
    /// Whether a press that leads there saves the hero: the cell is safe, and not further away than one click counts.
    /// </summary>
    public static bool Saves(Grid goal, Grid cell, Glance glance) =>
        !Red.Endangers(goal) && IsOpen(goal, glance) && IsNear(goal, cell);

    /// <summary>
    /// That goal if it is a way out, or else a cell beside the hero that leads nearer to it; null for none.
    /// </summary>
    public static Grid? Towards(Grid goal, Grid cell, Glance glance)
    {
        if (Saves(goal, cell, glance))
            return goal;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side) is { } next
                && next.StepsTo(goal) < cell.StepsTo(goal)
                && Saves(next, cell, glance)
            )
                return next;
        return null;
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
