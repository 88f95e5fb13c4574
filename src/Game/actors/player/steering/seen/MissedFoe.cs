using Engine;

/// <summary>
/// Knows whether a key comes too late for a foe: the player has just seen him there, and he has gone since. Then the
/// hero strikes the air, or he would run into the gap, and maybe into the next blow. A click says itself for whom it is:
/// see <see cref="ClickedBlow"/>.
/// </summary>
static class MissedFoe
{
    /// <summary>A hand that is about to strike notices so much later that its foe has gone.</summary>
    const float KeySeconds = 0.08f;

    /// <summary>Whether a key that leads to that cell was meant for one who stood there.</summary>
    public static bool WasOn(Grid cell, Glance glance) =>
        Game.Own<Sight>()
            .FindGone(since: glance.SeenAt - KeySeconds, gone =>
                gone.Cell == cell && !HasOnlyPassed(gone, glance.SeenAt)
            )
            is not null;

    /// <summary>
    /// Whether that foe had come to the cell only since then, from another one. Whom the hero has struck down there was
    /// no passer-by. A large one leaves his cells one after the other, and may have covered this one all the time.
    /// </summary>
    static bool HasOnlyPassed(GoneFoe gone, double since) =>
        !(gone.HasFallen && Game.Own<HeroBlows>().IsStillStrikingOn(gone.Cell))
        && gone.Foe.Now is { data.gridSize: { x: 1, y: 1 } } foe
        && Game.Own<Sight>().FindGone(since, one => one.Foe.Now == foe && one.At < gone.At) is not null;
}
