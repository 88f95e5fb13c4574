using Engine;

/// <summary>What one more click means with a mouse that hasn't moved. <see cref="RoomClick"/> finds that out.</summary>
enum NextClick
{
    /// <summary>The same, until the player can have seen the hero set out.</summary>
    SameWay,

    /// <summary>
    /// The same. Once the hero is beside that thing, each click is one more blow, however late. If it has gone by then,
    /// <see cref="ClickMeaning.ErrandOf"/> says what that means.
    /// </summary>
    SameThing,

    /// <summary>
    /// One more blow at that foe, however late, if he is beside the hero. If he has gone, it is one at nobody for as
    /// long as a hand takes to notice that.
    /// </summary>
    SameFoe,
}

/// <summary>
/// What a click means. Each kind has a class, which says on which errand it sends the hero, and a place in
/// <see cref="Of"/>.
/// </summary>
/// <param name="Goal">The cell that it means.</param>
abstract record ClickMeaning(Grid Goal)
{
    /// <summary>When the player clicked, in real time.</summary>
    public double ClickedAt { get; } = Game.Current.Clock.RealTime;

    public abstract NextClick Next { get; }

#pragma warning disable CS8524 // Every word has a name, and the compiler asks here for a new one.
    /// <summary>Whether it is a blow, also at somebody who has just gone: he doesn't want to get to the goal.</summary>
    public bool IsBlow =>
        Next switch
        {
            NextClick.SameWay => false,
            NextClick.SameThing or NextClick.SameFoe => true,
        };

    /// <summary>Whether what it means stays where it is, so that the next click needn't look for it.</summary>
    public bool StaysThere =>
        Next switch
        {
            NextClick.SameWay or NextClick.SameThing => true,
            NextClick.SameFoe => false,
        };
#pragma warning restore CS8524

    /// <summary>The foe whom it means, as long as he lives; null for none.</summary>
    public virtual Enemy? Foe => null;

    /// <summary>The first of these that there is; null where there is no floor.</summary>
    public static ClickMeaning? Of(RoomClick click) =>
        // In a fight an impatient hand clicks twice.
        click.SameStep
        // Out of the red comes before all that is to be struck or used.
        ?? ClickedRefuge.Find(click)
        // A hand is slower than foes, who move on and fall. So first come those at whom the player may still strike.
        ?? ClickedBlow.At(click.StruckFoe, click)
        ?? MissedFoe.Find(click)
        ?? ClickedBlow.At(click.SeenFoe, click)
        ?? WithoutFoe(click);

    /// <summary>What a click means that is for no foe.</summary>
    public static ClickMeaning? WithoutFoe(RoomClick click) =>
        click.SameBlow ?? ClickedWall.Find(click) ?? ClickedCell.Find(click);

    /// <summary>
    /// What the hero does once the press has ended as a click; null if he only stops. Until then this is also asked to
    /// find out where that would lead, so it changes nothing.
    /// </summary>
    /// <param name="glance">What the player had seen when he pressed.</param>
    public abstract Errand? ErrandOf(PlayerController steering, Glance glance);
}
