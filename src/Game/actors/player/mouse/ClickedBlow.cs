using Engine;

/// <summary>
/// A blow at a foe. One more click with a mouse that hasn't moved is one more blow, and a hand is slower than a foe who
/// steps aside or falls. Such a click is a blow at nobody: the player doesn't mean to run into the gap, or after the
/// foe into his next blow.
/// </summary>
/// <param name="Struck">Nobody if he has gone.</param>
sealed record ClickedBlow(Grid Goal, Ref<Enemy> Struck) : ClickMeaning(Goal)
{
    public override bool IsBlow => true;

    public override Enemy? Foe => Struck.Now is { IsDie: false } foe ? foe : null;

    /// <summary>A blow at that foe; null for none.</summary>
    public static ClickMeaning? At(Enemy? foe, RoomClick click) =>
        foe is not null && (HuntErrand.SideOf(foe, click.Own) ?? foe.ThisGrid) is { } struck
            ? new ClickedBlow(struck, foe)
            : null;

    /// <summary>
    /// One more blow at whoever stands on that cell by now. Or at the same foe, if he is on another side of the hero,
    /// or the hero is still after him and the hand clicks on and on. But where the mouse is on a free cell beside the
    /// hero, a hand that has paused may mean a step.
    /// </summary>
    public override ClickMeaning? Again(RoomClick click)
    {
        if (click.Cell is { IsFree: true } free && click.IsBeside(free) && !click.IsOneOfMany)
            return null;
        if (click.IsBeside(Goal) && Goal.GridEntity is Enemy standing)
            return At(standing, click);
        // Who has seen the red wants to get away from here.
        if (Foe is not { } foe || click.Glance.MayFlee(click.Own))
            return null;
        bool isStillAfterHim =
            click.IsOneOfMany
            && !click.IsBeside(Goal)
            && click.Hero.thisController.Errands.Current?.Quarry == foe
            && (click.SeenFoe ?? foe) == foe;
        return isStillAfterHim || HuntErrand.SideOf(foe, click.Own) is not null ? At(foe, click) : null;
    }

    /// <summary>Once the foe has fallen, the player wants to get to where he was.</summary>
    public override ClickMeaning? AgainWithoutFoe(RoomClick click)
    {
        if (!IsBarred(click))
            return null;
        return Foe is { } foe ? At(foe, click) : new ClickedCell(Goal);
    }

    public override Errand ErrandOf(PlayerController steering, Glance glance) =>
        new HuntErrand(steering, Goal, Struck, glance);
}
