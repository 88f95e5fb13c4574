using Engine;

/// <summary>
/// Finds the foe for which a press comes too late: the player has just seen it there, and it has gone since. So the
/// hero strikes the air, or he would run into the gap, and maybe into the next blow.
/// </summary>
static class MissedFoe
{
    /// <summary>Whether a key that leads to that cell was meant for a foe that stood there.</summary>
    public static bool WasOn(Grid cell, Glance glance) =>
        Game.Own<Sight>()
            .FindGone(since: glance.SeenAt - HandSpeed.StrikesOnSeconds, gone =>
                gone.Cell == cell && !HasOnlyPassed(gone, glance.SeenAt)
            )
            is not null;

    /// <summary>
    /// The foe for which a click comes too late; null for none. A player who has no foe left may want the hero to step
    /// where one was, and whoever has seen the red around him gets out of it also where one has fallen.
    /// </summary>
    public static GoneFoe? At(RoomClick click)
    {
        if (!PlayerController.MayFight && !click.IsOneOfMany)
            return null;
        double since = click.Glance.SeenAt - (click.IsOneOfMany ? HandSpeed.ClicksOnSeconds : 0);
        Grid? cell = click.StruckCell ?? click.Cell;
        Sight sight = Game.Own<Sight>();
        bool isWayOut = click.Glance.MayHaveSeenRed(click.Own) && click.Cell is { } clicked && Refuge.IsAt(clicked);
        // A foe that stood there comes before one whose picture only reached there.
        return sight.FindGone(since, gone => IsMeant(gone) && gone.Cell == cell && gone.Cell.GridEntity is not Enemy)
            ?? sight.FindGone(since, gone => IsMeant(gone) && gone.Cell != cell && WasPictureAt(gone, click));

        bool IsMeant(GoneFoe gone) => !isWayOut || !gone.HasFallen;
    }

    /// <summary>
    /// Whether the click is where the picture of that foe was, unless the mouse has gone on to another one. If it has
    /// gone from further away, it only counts if it has fallen, or if the mouse is still on it.
    /// </summary>
    static bool WasPictureAt(GoneFoe gone, RoomClick click) =>
        SeenFoes.Covers(gone.Look, click.Seen)
        && (gone.HasFallen || click.IsBeside(gone.Cell) || click.Foe == gone.Foe.Now)
        && (click.IsOneOfMany || click.Foe is not { } now || now == gone.Foe.Now);

    /// <summary>
    /// Whether that foe had come to the cell only since then, from another one. One that the hero has struck down there
    /// was no passer-by. A large foe leaves its cells one after the other, and may have covered this one all the time.
    /// </summary>
    static bool HasOnlyPassed(GoneFoe gone, double since) =>
        !(gone.HasFallen && Game.Own<HeroBlows>().IsStillStrikingOn(gone.Cell))
        && gone.Foe.Now is { data.gridSize: { x: 1, y: 1 } } foe
        && Game.Own<Sight>().FindGone(since, one => one.Foe.Now == foe && one.At < gone.At) is not null;
}
