using Engine;

/// <summary>
/// A blow at a foe. Hands are slower than foes, who move on and fall, so it means the one whom the player has just seen
/// there. If he has left the hero's side meanwhile, it goes into the air: the player means neither to run into the gap,
/// nor after him into his next blow.
/// </summary>
/// <param name="Goal">Where the player saw him beside the hero, or else where he is.</param>
/// <param name="Struck">He may have fallen.</param>
sealed record ClickedBlow(Grid Goal, Ref<Enemy> Struck) : ClickMeaning(Goal)
{
    /// <summary>
    /// A hand that clicks on and on at one place notices so much later that its foe has gone, after two or three clicks
    /// too many.
    /// </summary>
    const float ClicksSeconds = 0.53f;

    public override bool IsBlow => true;

    public override Enemy? Foe => Struck.Now is { IsDie: false } foe ? foe : null;

    public static ClickMeaning? Find(RoomClick click)
    {
        Enemy? seen = click.SeenFoe;
        if (FindGone(click, seen) is not { } gone)
            return At(seen, click);
        return gone.Elsewhere is { } foe && !click.IsBeside(gone.Cell)
            ? At(foe, click)
            : new ClickedBlow(gone.Cell, gone.Foe);
    }

    /// <summary>A blow at that foe; null for none.</summary>
    public static ClickMeaning? At(Enemy? foe, RoomClick click) =>
        HuntErrand.CellOf(foe, click.Own) is { } struck ? new ClickedBlow(struck, foe) : null;

    public override ClickMeaning? Again(RoomClick click)
    {
        if (BesideHero(click) is { } beside)
            return click.IsOneOfMany || !(click.Cell is { IsFree: true } free && click.IsBeside(free)) ? At(beside, click) : null;
        bool isOther = click.SeenFoe is { } seen && seen != Foe,
            isOnHisWay = Foe is { } && click.IsOneOfMany && click.Hero.thisController.Errands.Current?.Quarry == Foe;
        if (isOther || !isOnHisWay && !IsBarred(click))
            return null;
        return Foe is null ? new ClickedCell(Goal) : this;
    }

    Enemy? BesideHero(RoomClick click) =>
        click.IsBeside(Goal) && Goal.GridEntity is Enemy other ? other
        : Foe is { } foe && HuntErrand.SideOf(foe, click.Own) is not null ? foe : null;

    public override Errand ErrandOf(PlayerController steering, Glance glance) =>
        new HuntErrand(steering, Goal, Struck, glance);

    /// <summary>
    /// The foe whom the player has just seen there, and who has gone since; null for none. Whoever has to get out of
    /// the red, or has no foe left, may want to step where one was.
    /// </summary>
    /// <param name="seen">The foe who is under the mouse now; null for none.</param>
    static GoneFoe? FindGone(RoomClick click, Enemy? seen)
    {
        if (click.Glance.MayFlee(click.Own) || !PlayerController.MayFight && !click.IsOneOfMany)
            return null;
        return Game.Own<Sight>()
            .FindGone(
                since: click.Glance.SeenAt - (click.IsOneOfMany ? ClicksSeconds : 0),
                gone =>
                    gone.Cell == click.Cell
                        ? gone.Cell.GridEntity is not Enemy
                        : SeenFoes.Covers(gone.Look, click.Seen) && (seen is null || gone.Foe.Now == seen)
            );
    }
}
