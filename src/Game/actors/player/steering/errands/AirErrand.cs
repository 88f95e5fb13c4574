using Engine;

/// <summary>He strikes the air where a foe or a wall beside him has just gone, as a key does.</summary>
sealed class AirErrand(PlayerController steering, Grid gap, Glance glance) : Errand(steering, gap, glance)
{
    public override Grid? Destination => null;

    protected override bool EndsInBlow => true;

    protected override Errand? GoOnFrom(Grid cell) => Goal.StepsTo(cell) == 1 ? base.GoOnFrom(cell) : null;

    protected override Errand? Finish(Grid cell) => Strike(Goal);
}
