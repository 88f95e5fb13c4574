using Engine;

/// <summary>
/// Finds out whom a click is to strike. One more click with a mouse that hasn't moved is one more blow, and a hand is
/// slower than a foe who steps aside or falls. Such a click is a blow at nobody: the player doesn't mean to run into
/// the gap, or after the foe into his next blow.
/// </summary>
static class ClickedBlow
{
    /// <summary>The foe or the wall that the click means; null for none.</summary>
    public static ClickMeaning? Find(RoomClick click)
    {
        Enemy? foe = StruckAgain(click);
        if (foe is null)
        {
            // The mouse may also have followed a foe until now, or rest where he is just setting out from.
            foe = SeenFoes.At(click.Seen) ?? SeenFoes.At(click.Now) ?? click.Cell?.GridEntity as Enemy;
            if (FindGone(click, foe) is { } gone)
            {
                foe = StillMeant(gone, click);
                if (foe is null && !MayBeStep(gone.Cell, click))
                    return TooLate(gone.Cell, click);
            }
            else if (click.Last is { HasOpened: true, Goal: var gap } && !Game.Own<RestingHands>().HavePaused)
                return TooLate(gap, click);
        }
        Grid? struck = foe is null ? WallInReach(click) : HuntErrand.SideOf(foe, click.Own) ?? foe.ThisGrid;
        return struck is null
            ? null
            : new(struck, foe is null ? null : new(foe), ChargeAim.ToCell(struck, click.Seen, click.Hero, click.Own));
    }

    /// <summary>The foe beside the hero whom the last click meant, if this one is one more blow at him.</summary>
    public static Enemy? StruckAgain(RoomClick click) =>
        click.Last?.Foe?.Now is { IsDie: false } foe && HuntErrand.SideOf(foe, click.Own) is not null ? foe : null;

    static ClickMeaning TooLate(Grid gap, RoomClick click) =>
        new(gap, null, ChargeAim.ToMouse(click.Seen, click.Hero), HasGone: true);

    /// <summary>
    /// The foe whom the player has just seen on the clicked cell, or beside the hero, and who has gone since.
    /// </summary>
    /// <param name="seen">The foe who is under the mouse now; null for none.</param>
    static GoneFoe? FindGone(RoomClick click, Enemy? seen)
    {
        // A mouse that rests means the cell that was struck, though it may be on the face of who stood there.
        Grid? cell = click.Last is { IsAtFoe: true, Goal: var struck } && click.IsBeside(struck) ? struck : click.Cell;
        return Glance.Now.FindClickedFoe(WasMeant, isMouseResting: click.Last is not null);

        bool WasMeant(GoneFoe one)
        {
            // Whoever has come there instead is meant.
            if (one.Cell.GridEntity is Enemy other && other != one.Foe.Now)
                return false;
            bool hasGoneWithFoe = seen?.ThisGrid == click.Cell && Glance.Now.MayHaveFollowed(one);
            // A foe is taller than his cell, so the click may have been on one beside it.
            return one.Cell == cell
                || (
                    one.HasFallen
                        ? SeenFoes.Covers(one.Look, click.Seen)
                        : one.Foe.Now == seen && !hasGoneWithFoe && click.IsBeside(one.Cell)
                );
        }
    }

    /// <summary>That foe, if he is still beside the hero, or was further away from the start; else null.</summary>
    static Enemy? StillMeant(GoneFoe gone, RoomClick click) =>
        gone.Foe.Now is { IsDie: false } foe
        && (!click.IsBeside(gone.Cell) || HuntErrand.SideOf(foe, click.Own) is not null)
            ? foe
            : null;

    /// <summary>
    /// Whether a click on the gap may be a step: out of the red, and where no foe is left, unless the mouse still rests
    /// on one who stood beside the hero.
    /// </summary>
    static bool MayBeStep(Grid gap, RoomClick click) =>
        Glance.Now.MayFlee(click.Own) || !SeenFoes.MayBeLeft && (click.Last is null || !click.IsBeside(gap));

    /// <summary>
    /// The cell of the wall that the last click meant, or else of the one of which the player was told that it bars the
    /// way; null if it isn't beside the hero. Each blow shakes the view, so a second click might miss it.
    /// </summary>
    static Grid? WallInReach(RoomClick click) =>
        click.Last is { } last
        && (last.Wall is null ? click.Hero.thisController.Errands.Barrier.Cell : last.Goal) is { } wall
        && click.IsBeside(wall)
            ? wall
            : null;
}
