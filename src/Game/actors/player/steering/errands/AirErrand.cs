using Engine;

/// <summary>He strikes the air where a foe or a wall beside him has just gone, as a key does.</summary>
sealed class AirErrand(PlayerController steering, Grid gap, Glance glance) : Errand(steering, gap, glance)
{
    protected override bool MakesWay => true;

    protected override Errand? GoOnFrom(Grid cell) =>
        Goal.StepsTo(cell) != 1 ? null
        : Hero.IsActionEnable() ? Finish(cell)
        : this;

    protected override Errand? Finish(Grid cell)
    {
        Steering.Errands.Swing(DirUtil.WayTo(cell, Goal));
        return null;
    }
}
