using Engine;

/// <summary>
/// He strikes a foe beside him, once. If the foe leaves that side before, he doesn't go after him. The first of these
/// that there is gets the blow:
/// <list type="number">
/// <item>Whoever stands there by then, since another one may have taken the place.</item>
/// <item>The foe on another side of the hero.</item>
/// <item>Nobody: it goes into the air.</item>
/// </list>
/// </summary>
sealed class BlowErrand(PlayerController steering, Grid goal, Ref<Enemy> foe, Glance glance)
    : Errand(steering, goal, glance)
{
    public override Enemy? Quarry => foe.Now is { IsDie: false } living ? living : null;

    public override Grid? Destination => Quarry is null ? null : Goal;

    protected override bool GivesWayToDanger => false;

    protected override Errand? GoOnFrom(Grid cell)
    {
        if (Goal.GridEntity is not Enemy && Quarry is { } quarry && HuntErrand.SideOf(quarry, cell) is { } side)
            Goal = side;
        if (Goal.GridEntity is Enemy)
            return base.GoOnFrom(cell);
        // A hero who has got out of the red since doesn't go back for that.
        return Goal.StepsTo(cell) == 1 ? new StrikeErrand(Steering, Goal, Glance) : null;
    }

    protected override Errand? Finish(Grid cell) => TapOn(Goal);
}
