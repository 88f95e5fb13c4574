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

    /// <summary>
    /// A blow at the foe under the mouse. But a hand is slower than foes, who move on and fall: if the click was for
    /// one who has gone, nobody behind him was meant, and <see cref="ClickedGap"/> says whether it is a blow.
    /// </summary>
    public static ClickMeaning? Find(RoomClick click) =>
        ClickedGap.Find(click) is { } gone ? ClickedGap.BlowAt(gone, click) : At(click.SeenFoe, click);

    /// <summary>A blow at that foe; null for none.</summary>
    public static ClickMeaning? At(Enemy? foe, RoomClick click) =>
        HuntErrand.CellOf(foe, click.Own) is { } struck ? new ClickedBlow(struck, foe) : null;

    /// <summary>
    /// The first of these that is true says what it means:
    /// <list type="number">
    /// <item>
    /// The hand has paused, and the mouse is on a free cell beside the hero: read anew, since it may be a step.
    /// </item>
    /// <item>Somebody stands on that cell by now: one more blow there.</item>
    /// <item>The foe has fallen, or the player has seen the red: read anew.</item>
    /// <item>
    /// The hand has paused: one more blow at the same foe if he is on another side of the hero, and no other one is
    /// under the mouse.
    /// </item>
    /// <item>
    /// It clicks on and on: one more blow at him if he is there, or if the hero is still on his way to him and no other
    /// one is under the mouse.
    /// </item>
    /// </list>
    /// </summary>
    public override ClickMeaning? Again(RoomClick click)
    {
        if (click.Cell is { IsFree: true } free && click.IsBeside(free) && !click.IsOneOfMany)
            return null;
        if (click.IsBeside(Goal) && Goal.GridEntity is Enemy standing)
            return At(standing, click);
        if (Foe is not { } foe || click.Glance.MayFlee(click.Own))
            return null;
        bool isOther = (click.SeenFoe ?? foe) != foe,
            isOnHisWay = !click.IsBeside(Goal) && click.Hero.thisController.Errands.Current?.Quarry == foe;
        if (HuntErrand.SideOf(foe, click.Own) is not null)
            return click.IsOneOfMany || !isOther ? At(foe, click) : null;
        return isOnHisWay && click.IsOneOfMany && !isOther ? At(foe, click) : null;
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
