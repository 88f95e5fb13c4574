using Engine;

/// <summary>
/// Finds out what a click means that comes too late for a foe: the player has just seen him there, and he has gone
/// since. Mostly it is a blow all the same, or the hero would run into the gap, and maybe into the next blow. For a
/// key, <see cref="MissedFoe"/> says that.
/// </summary>
/// <remarks>
/// A foe may also go later, before the hero can strike him: <see cref="HuntErrand"/> sees to that.
/// </remarks>
static class ClickedGap
{
    /// <summary>
    /// A hand that clicks on and on at one place notices so much later that its foe has gone, after two or three clicks
    /// too many.
    /// </summary>
    const float ClicksSeconds = 0.53f;

    /// <summary>The foe for whom it comes too late; null for none.</summary>
    public static GoneFoe? Find(RoomClick click)
    {
        Enemy? seen = click.SeenFoe;
        return Game.Own<Sight>()
            .FindGone(since: click.Glance.SeenAt - (click.IsOneOfMany ? ClicksSeconds : 0), gone =>
                IsMeant(gone, click, seen)
            );
    }

    /// <summary>
    /// The blow that the click means all the same. The first of these that is true says which:
    /// <list type="number">
    /// <item>He is still beside the hero, or was further away from the start: at him.</item>
    /// <item>
    /// The player has to get out of the red, or no foe is left and the mouse doesn't rest on this one: none, since he
    /// may want to step there.
    /// </item>
    /// <item>Else at nobody.</item>
    /// </list>
    /// </summary>
    public static ClickMeaning? BlowAt(GoneFoe gone, RoomClick click)
    {
        bool wasBeside = click.IsBeside(gone.Cell);
        if (gone.Elsewhere is { } foe && (!wasBeside || HuntErrand.SideOf(foe, click.Own) is not null))
            return ClickedBlow.At(foe, click);
        bool isStep = click.Glance.MayFlee(click.Own) || !PlayerController.MayFight && !(click.MouseRests && wasBeside);
        return isStep ? null : new ClickedBlow(gone.Cell, Struck: null);
    }

    /// <summary>
    /// Whether the click was meant for that foe, who may only just have come there, since the mouse follows foes. But
    /// if another one has come to his cell, that one is meant.
    /// </summary>
    /// <param name="seen">The foe who is under the mouse now; null for none.</param>
    static bool IsMeant(GoneFoe gone, RoomClick click, Enemy? seen)
    {
        // Also if the mouse has gone on to the cell of another one.
        Grid? cell = click.MouseRests ? null : click.Cell;
        bool hasSuccessor = (cell ?? gone.Cell).GridEntity is Enemy other && other != gone.Foe.Now;
        return !hasSuccessor
            && (
                gone.Cell == (click.StruckCell ?? click.Cell)
                || FellThere(gone, click, seen)
                || LeftHero(gone, click, seen)
            );
    }

    /// <summary>
    /// Whether the click is on the picture of a foe who has fallen. He was taller than his cell, which may lie further
    /// below. But a mouse that has gone on to the next foe means that one.
    /// </summary>
    static bool FellThere(GoneFoe gone, RoomClick click, Enemy? seen) =>
        gone.HasFallen && SeenFoes.Covers(gone.Look, click.Seen) && (click.MouseRests || seen is null);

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
