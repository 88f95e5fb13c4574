using Engine;

/// <summary>
/// The hero strikes a foe beside him, once. If the foe leaves that side before, he doesn't go after it. The first of
/// these that there is gets the blow:
/// <list type="number">
/// <item>The foe that stands there by then, since another one may have taken the place.</item>
/// <item>The foe on another side of the hero.</item>
/// <item>Nobody: it goes into the air.</item>
/// </list>
/// </summary>
sealed class BlowErrand(PlayerController steering, Grid goal, Ref<Enemy> foe, Glance glance)
    : Errand(steering, goal, glance)
{
    public override Enemy? Quarry => foe.Now is { IsDie: false } living ? living : null;

    public override Grid? LeadsTo(Grid from) => Quarry is null ? null : Goal;

    /// <summary>Only a blow at nobody does.</summary>
    protected override bool GivesWayToDanger => Goal.GridEntity is not Enemy;

    protected override Errand? GoOnFrom(Grid cell)
    {
        if (Goal.GridEntity is not Enemy && Quarry is { } quarry && HuntErrand.SideOf(quarry, cell) is { } side)
            Goal = side;
        // A hero who has got away since only goes back to that foe.
        bool isBeside = Goal.StepsTo(cell) == 1;
        return isBeside || Quarry is { } meant && Goal.GridEntity == meant ? base.GoOnFrom(cell) : null;
    }

    protected override Errand? Finish(Grid cell) => Goal.GridEntity is Enemy ? TapOn(Goal) : Strike(Goal);
}
