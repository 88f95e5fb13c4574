using Engine;

/// <summary>
/// He strikes that cell beside him once, whoever is there by now, or nobody: a foe or a wall has just gone.
/// </summary>
sealed class StrikeErrand(PlayerController steering, Grid goal, Glance glance) : Errand(steering, goal, glance)
{
    public override Grid? Destination => null;

    /// <summary>From elsewhere he doesn't go back.</summary>
    protected override Errand? GoOnFrom(Grid cell) => Goal.StepsTo(cell) == 1 ? Strike(Goal) : null;

    protected override Errand? Finish(Grid cell) => Strike(Goal);
}
