using Engine;

/// <summary>
/// A blow at a foe. One more click with a mouse that hasn't moved is one more blow, and a hand is slower than a foe who
/// steps aside or falls. Such a click is a blow at nobody: the player doesn't mean to run into the gap, or after the
/// foe into his next blow.
/// </summary>
/// <param name="Struck">Nobody if he has gone.</param>
sealed record ClickedBlow(Grid Goal, Direction Aim, Ref<Enemy> Struck) : ClickMeaning(Goal, Aim)
{
    public override bool IsBlow => true;

    public override bool MeansSameOnTheWay => false;

    public override Enemy? Foe => Struck.Now is { IsDie: false } foe ? foe : null;

    /// <summary>
    /// The first of these that is true says whom a click strikes:
    /// <list type="number">
    /// <item>It goes on with the blows at a foe beside the hero: that foe.</item>
    /// <item>
    /// A foe has just gone from there: that foe if the hero still gets at him, and else nobody. But where the
    /// player may mean a step, it is no blow.
    /// </item>
    /// <item>A foe is seen there: that foe.</item>
    /// </list>
    /// </summary>
    /// <returns>Null if the click is no blow.</returns>
    public static ClickMeaning? Find(RoomClick click)
    {
        if (click.StruckFoe is { } same)
            return At(same, click);
        // The mouse may also have followed a foe until now, or rest where he is just setting out from.
        Enemy? seen = SeenFoes.At(click.Seen) ?? SeenFoes.At(click.Now) ?? click.Cell?.GridEntity as Enemy;
        if (MissedFoe.Find(click, seen) is { } gone)
        {
            if (FindAgain(gone, click) is { } foe)
                return At(foe, click);
            return MayBeStep(gone.Cell, click) ? null : new ClickedBlow(gone.Cell, click.AimAtMouse, Struck: null);
        }
        return seen is null ? null : At(seen, click);
    }

    public override Errand ErrandOf(PlayerController steering, Glance glance) =>
        Foe is { } foe ? new HuntErrand(steering, Goal, foe, glance) : new AirErrand(steering, Goal, glance);

    static ClickedBlow? At(Enemy foe, RoomClick click) =>
        (HuntErrand.SideOf(foe, click.Own) ?? foe.ThisGrid) is { } struck
            ? new(struck, AimAt(foe, click) ?? click.AimAt(struck), foe)
            : null;

    /// <summary>From the cell to which the hero still steps before he charges; null if he stays.</summary>
    static Direction? AimAt(Enemy foe, RoomClick click) =>
        click.Hero.thisController.Intents.Goal is { IsFree: true } from && foe.ThisGrid is { } stands
            ? DirUtil.WayTo(from, stands)
            : null;

    /// <summary>That foe, if he is still beside the hero, or was further away from the start; else null.</summary>
    static Enemy? FindAgain(GoneFoe gone, RoomClick click) =>
        gone.Foe.Now is { IsDie: false } foe
        && (!click.IsBeside(gone.Cell) || HuntErrand.SideOf(foe, click.Own) is not null)
            ? foe
            : null;

    /// <summary>
    /// Whether a click on the gap may be a step: out of the red, and where no foe is left, unless the mouse still rests
    /// on this one.
    /// </summary>
    static bool MayBeStep(Grid gap, RoomClick click)
    {
        bool restsOnFoe = click.MouseRests && click.IsBeside(gap);
        return click.Glance.MayFlee(click.Own) || !PlayerController.MayFight && !restsOnFoe;
    }
}
