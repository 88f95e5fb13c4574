using Engine;

/// <summary>
/// A cracked wall, or what else the player was told to break. One click lets the hero strike it until it is open (see
/// <see cref="WallErrand"/>), but many expect to click more often. With keys nobody does: each press is one blow.
/// </summary>
sealed record ClickedWall(Grid Goal, Direction Aim) : ClickMeaning(Goal, Aim)
{
    public override bool IsBlow => true;

    public override bool MeansSameOnTheWay => true;

    public static ClickMeaning? Find(RoomClick click)
    {
        Grid? wall = FindAgain(click);
        if (wall is null && SeenThings.At(click.Seen) is { GridEntity: Wall } seen)
            wall = seen;
        return wall is null ? null : new ClickedWall(wall, click.AimAt(wall));
    }

    public override Errand ErrandOf(PlayerController steering, Glance glance)
    {
        // Who only strikes on can't have seen yet that it is open.
        bool isTooLate = Goal.IsFree && Game.Own<HeroBlows>().IsStillStrikingOn(Goal);
        return isTooLate ? new AirErrand(steering, Goal, glance) : new UseErrand(steering, Goal, glance);
    }

    /// <summary>
    /// With a mouse at rest, the wall that he has struck or what bars his way; null if it isn't beside him. The view
    /// has moved since, so the click might miss it. That goes for a wall that has fallen, too, or the click might lead
    /// into an elevator behind it.
    /// </summary>
    static Grid? FindAgain(RoomClick click)
    {
        Grid? meant =
            click.Last is ClickedWall wall ? wall.Goal
            : click.Last is not null ? click.Hero.thisController.Errands.Barrier.Cell
            : null;
        return meant is not null && click.IsBeside(meant) ? meant : null;
    }
}
