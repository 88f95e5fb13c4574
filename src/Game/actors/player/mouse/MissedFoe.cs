using Engine;

/// <summary>
/// Finds the foe for whom a click comes too late: the player has just seen him there, and he has gone since. Also one
/// who had only just come, since the mouse may have followed him.
/// </summary>
static class MissedFoe
{
    /// <param name="seen">The foe who is under the mouse now; null for none.</param>
    public static GoneFoe? Find(RoomClick click, Enemy? seen)
    {
        Grid? cell = click.StruckCell ?? click.Cell;
        return click.Glance.FindMissed(click.IsOneOfMany, gone =>
            !HasSuccessor(gone) && (gone.Cell == cell || FellThere(gone, click) || LeftHero(gone, click, seen))
        );
    }

    /// <summary>
    /// What a click means that comes too late for that foe. The first of these that is true says it:
    /// <list type="number">
    /// <item>He is still beside the hero, or was further away from the start: a blow at him.</item>
    /// <item>
    /// The player has to get out of the red, or no foe is left and the mouse doesn't rest on this one: no blow, since
    /// he may want to step there.
    /// </item>
    /// <item>Else a blow at nobody.</item>
    /// </list>
    /// </summary>
    /// <returns>Null if the click is no blow.</returns>
    public static ClickMeaning? Instead(GoneFoe gone, RoomClick click)
    {
        bool wasBeside = click.IsBeside(gone.Cell);
        if (gone.Foe.Now is { IsDie: false } foe && (!wasBeside || HuntErrand.SideOf(foe, click.Own) is not null))
            return ClickedBlow.At(foe, click);
        bool isStep = click.Glance.MayFlee(click.Own) || !PlayerController.MayFight && !(click.MouseRests && wasBeside);
        return isStep ? null : new ClickedBlow(gone.Cell, Struck: null);
    }

    /// <summary>Whether another foe has come to his cell. Then that one is meant.</summary>
    static bool HasSuccessor(GoneFoe gone) => gone.Cell.GridEntity is Enemy other && other != gone.Foe.Now;

    /// <summary>
    /// Whether the click is on the picture of a foe who has fallen. He was taller than his cell, which may lie further
    /// below.
    /// </summary>
    static bool FellThere(GoneFoe gone, RoomClick click) => gone.HasFallen && SeenFoes.Covers(gone.Look, click.Seen);

    /// <summary>
    /// Whether a foe has gone from the hero's side, but not far enough to be out from under the mouse. If the mouse had
    /// the time to go with him, and is on his new cell, he isn't missed.
    /// </summary>
    static bool LeftHero(GoneFoe gone, RoomClick click, Enemy? seen)
    {
        if (gone.HasFallen || gone.Foe.Now != seen || !click.IsBeside(gone.Cell))
            return false;
        bool isFollowed = seen?.ThisGrid == click.Cell && click.Glance.MayHaveFollowed(gone);
        return !isFollowed;
    }
}
