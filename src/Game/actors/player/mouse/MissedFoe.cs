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
        return click.Glance.FindMissed(clicksOn: click.MouseRests && !Game.Own<RestingHands>().HavePaused, gone =>
            !HasSuccessor(gone) && (gone.Cell == cell || FellThere(gone, click) || LeftHero(gone, click, seen))
        );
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
