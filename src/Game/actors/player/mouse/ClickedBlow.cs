using System.Numerics;
using Engine;

/// <summary>
/// A blow at a foe. One more click with a mouse that hasn't moved is one more blow, and a hand is slower than a foe who
/// steps aside or falls. Such a click is a blow at nobody: the player doesn't mean to run into the gap, or after the
/// foe into his next blow.
/// </summary>
/// <param name="Foe">Nobody if he has gone.</param>
sealed record ClickedBlow(Grid Goal, Vector2 Aim, Ref<Enemy> Foe) : ClickMeaning(Goal, Aim)
{
    public override bool IsBlow => true;

    /// <summary>Null if the click means no foe.</summary>
    public static ClickMeaning? Find(RoomClick click)
    {
        if (StruckAgain(click) is { } same)
            return At(same, click);
        // The mouse may also have followed a foe until now, or rest where he is just setting out from.
        Enemy? seen = SeenFoes.At(click.Seen) ?? SeenFoes.At(click.Now) ?? click.Cell?.GridEntity as Enemy;
        if (MissedFoe.Find(click, seen) is { } gone)
            return FindAgain(gone, click) is { } foe ? At(foe, click)
                : MayBeStep(gone.Cell, click) ? null
                : AtNobody(gone.Cell, click);
        if (click.Last is ClickedCell { HasOpened: true, Goal: var gap } && !Game.Own<RestingHands>().HavePaused)
            return AtNobody(gap, click);
        return seen is null ? null : At(seen, click);
    }

    /// <summary>
    /// The foe beside the hero whom the last click meant, if this one is one more blow at him. Once another foe has
    /// taken his place, that one is meant.
    /// </summary>
    public static Enemy? StruckAgain(RoomClick click) =>
        click.Last is ClickedBlow { Foe.Now: { IsDie: false } foe, Goal.GridEntity: var stands }
        && (stands == foe || stands is not Enemy)
        && HuntErrand.SideOf(foe, click.Own) is not null
            ? foe
            : null;

    public override void Follow(PlayerController steering, Glance glance) =>
        steering.Errands.Send(
            Foe.Now is { IsDie: false }
                ? new HuntErrand(steering, Goal, Foe, glance)
                : new AirErrand(steering, Goal, glance)
        );

    public override Direction ChargeWay(Grid? from) =>
        from is { IsFree: true } && Foe.Now?.ThisGrid is { } foe ? DirUtil.WayTo(from, foe) : base.ChargeWay(from);

    static ClickedBlow? At(Enemy foe, RoomClick click) =>
        (HuntErrand.SideOf(foe, click.Own) ?? foe.ThisGrid) is { } struck
            ? new(struck, click.AimAt(struck), foe)
            : null;

    static ClickedBlow AtNobody(Grid gap, RoomClick click) => new(gap, click.AimAtMouse, Foe: null);

    /// <summary>That foe, if he is still beside the hero, or was further away from the start; else null.</summary>
    static Enemy? FindAgain(GoneFoe gone, RoomClick click) =>
        gone.Foe.Now is { IsDie: false } foe
        && (!click.IsBeside(gone.Cell) || HuntErrand.SideOf(foe, click.Own) is not null)
            ? foe
            : null;

    /// <summary>
    /// Whether a click on the gap may be a step: out of the red, and where no foe is left, unless the mouse still rests
    /// on one who stood beside the hero.
    /// </summary>
    static bool MayBeStep(Grid gap, RoomClick click) =>
        Glance.Now.MayFlee(click.Own) || !PlayerController.MayFight && (click.Last is null || !click.IsBeside(gap));
}
