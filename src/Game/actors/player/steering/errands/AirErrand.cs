using Engine;

/// <summary>
/// He strikes the air where a foe or a wall beside him has just gone, as a key does. But nobody who has to get away is
/// held up by that.
/// </summary>
sealed class AirErrand(PlayerController steering, Grid gap, Glance glance) : Errand(steering, gap, glance)
{
    protected override Errand? GoOnFrom(Grid cell)
    {
        if (Goal.StepsTo(cell) != 1 || Red.Endangers(cell))
            return null;
        return Hero.IsActionEnable() ? Finish(cell) : this;
    }

    protected override Errand? Finish(Grid cell)
    {
        Steering.Errands.Strike(DirUtil.WayTo(cell, Goal));
        return null;
    }
}
