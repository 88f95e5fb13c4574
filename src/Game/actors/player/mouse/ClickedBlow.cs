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

    public override bool MeansSameOnTheWay => false;

    public override Enemy? Foe => Struck.Now is { IsDie: false } foe ? foe : null;

    /// <summary>
    /// The first of these that is true says whom a click strikes:
    /// <list type="number">
    /// <item>It is one more blow at a foe beside the hero (<see cref="RoomClick.StruckFoe"/>): that foe.</item>
    /// <item>A foe has just gone from there: <see cref="MissedFoe.Instead"/> says what it means.</item>
    /// <item>A foe is seen there: that foe.</item>
    /// </list>
    /// </summary>
    /// <returns>Null if the click is no blow.</returns>
    public static ClickMeaning? Find(RoomClick click)
    {
        if (click.StruckFoe is { } same)
            return At(same, click);
        // The mouse may also have followed a foe until now, or rest where he is just setting out from.
        Enemy? seen = SeenFoes.At(click.Seen) ?? SeenFoes.At(click.Now) ?? click.Cell?.GridEntity as Enemy;
        return MissedFoe.Find(click, seen) is { } gone ? MissedFoe.Instead(gone, click)
            : seen is null ? null
            : At(seen, click);
    }

    public static ClickedBlow? At(Enemy foe, RoomClick click) =>
        (HuntErrand.SideOf(foe, click.Own) ?? foe.ThisGrid) is { } struck ? new(struck, foe) : null;

    public override Errand ErrandOf(PlayerController steering, Glance glance) =>
        Foe is { } foe ? new HuntErrand(steering, Goal, foe, glance) : new AirErrand(steering, Goal, glance);
}
