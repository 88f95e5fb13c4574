using Engine;

/// <summary>He strikes that cell once, whoever is there by then, or nobody.</summary>
sealed class StrikeErrand(PlayerController steering, Grid goal, Glance glance) : Errand(steering, goal, glance)
{
    public override Grid? Destination => null;

    protected override bool GivesWayToDanger => true;

    protected override Errand? Finish(Grid cell) => Strike(Goal);
}
