using Engine;

/// <summary>
/// The hero has struck a cracked wall, and strikes once more. That blow costs a pickaxe, so he doesn't when he has to
/// get away, or when the click only went on with a fight.
/// </summary>
sealed class WallErrand(PlayerController steering, Grid goal, Ref<Wall> wall, Glance glance)
    : Errand(steering, goal, glance)
{
    public override Grid? LeadsTo(Grid from) => null;

    protected override bool GivesWayToDanger => true;

    protected override Errand? Finish(Grid cell) =>
        wall.Now is { CurrentDurability: 1, IsSpared: false } && Wall.IsPaidFor ? TapOn(Goal) : null;
}
