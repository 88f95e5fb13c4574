using Engine;

/// <summary>
/// A blow at a foe. Hands are slower than foes, which move on and fall, so it is for the one that the player has just
/// seen there. If that foe has left the hero's side since, the blow goes into the air: he is to run neither into the
/// gap, nor after the foe into its next blow. <see cref="BlowErrand"/> sees to that.
/// </summary>
/// <param name="Goal">The cell on which the player saw the foe.</param>
/// <param name="Struck">The foe, which may have fallen.</param>
sealed record ClickedBlow(Grid Goal, Ref<Enemy> Struck) : ClickMeaning(Goal)
{
    public override bool IsBlow => true;

    public override Enemy? Foe => Struck.Now is { IsDie: false } foe ? foe : null;

    /// <summary>
    /// A blow at the foe that the player has just seen there, or else at the one that is there now. If it has left the
    /// hero's side, it counts where it was, unless it is on another side by now; any other one counts where it is.
    /// </summary>
    public static ClickMeaning? Find(RoomClick click)
    {
        if (MissedFoe.At(click) is not { } gone)
            return At(click.Foe, click);
        Grid? now =
            gone.Foe.Now is not { IsDie: false } foe ? null
            : click.IsBeside(gone.Cell) ? HuntErrand.SideOf(foe, click.Own)
            : HuntErrand.CellOf(foe, click.Own);
        return new ClickedBlow(now ?? gone.Cell, gone.Foe);
    }

    /// <summary>
    /// A blow at a foe further off that was seen there a moment ago. On a thing, or beside the hero, the click means
    /// what is there.
    /// </summary>
    public static ClickMeaning? FindPassed(RoomClick click) =>
        click.Passed is { } foe && click.Cell != click.Own && !click.IsOnWayOut && SeenThings.At(click.Seen) is null
            ? At(foe, click)
            : null;

    /// <summary>
    /// The first of these that is true says what one more click means:
    /// <list type="number">
    /// <item>
    /// The foe stands beside the hero, or another one in its place: one more blow. But a player who has paused may want
    /// the hero to step to where the mouse is, or to strike another foe there.
    /// </item>
    /// <item>Another foe is under the mouse: it is read anew.</item>
    /// <item>The hero is on his way to the foe, and the hand clicks on and on: the same blow.</item>
    /// <item>
    /// Something bars that way: the hero breaks it. Once the foe has fallen, the player wants him to get to its cell.
    /// </item>
    /// </list>
    /// </summary>
    public override ClickMeaning? Again(RoomClick click)
    {
        if (FindBeside(click) is { } beside)
            return click.IsOneOfMany || !IsMeantOtherwise(click, beside) ? At(beside, click) : null;
        if (click.Foe is { } other && other != Foe)
            return null;
        if (click.IsOneOfMany && IsOnHisWay(click))
            return At(Foe, click);
        if (IsBarred(click))
            return Foe is null ? new ClickedCell(Goal) : this;
        return null;
    }

    public override Errand ErrandOf(PlayerController steering, Glance glance) =>
        steering.Hero.ThisGrid?.StepsTo(Goal) == 1
            ? new BlowErrand(steering, Goal, Struck, glance)
            : new HuntErrand(steering, Goal, Struck, glance);

    static ClickMeaning? At(Enemy? foe, RoomClick click) =>
        HuntErrand.CellOf(foe, click.Own) is { } struck ? new ClickedBlow(struck, foe) : null;

    /// <summary>The foe beside the hero that one more click would strike; null for none.</summary>
    Enemy? FindBeside(RoomClick click)
    {
        if (click.IsBeside(Goal) && Goal.GridEntity is Enemy there)
            return there;
        bool mayLeaveRed = click.Glance.MayHaveSeenRed(click.Own);
        return Foe is { } foe && !mayLeaveRed && HuntErrand.SideOf(foe, click.Own) is not null ? foe : null;
    }

    /// <summary>Whether the mouse is on a free, safe cell, or on another foe than that one beside the hero.</summary>
    bool IsMeantOtherwise(RoomClick click, Enemy beside) =>
        click.IsOnWayOut || Goal.GridEntity != beside && click.Foe is { } seen && seen != beside;

    bool IsOnHisWay(RoomClick click) =>
        !click.IsBeside(Goal) && Foe is { } foe && click.Hero.thisController.Errands.Current?.Quarry == foe;
}
