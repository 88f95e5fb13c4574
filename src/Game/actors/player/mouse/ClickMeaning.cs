using Engine;

/// <summary>
/// What a click means. Each kind has a class, which tells whether a click is one of its kind, and on which errand it
/// sends the hero.
/// </summary>
/// <remarks>
/// A new kind gets its place in <see cref="Of"/>. The next click with a mouse that hasn't moved may go on with this
/// one, and <see cref="RoomClick"/> says how.
/// </remarks>
/// <param name="Goal">The cell that it means.</param>
abstract record ClickMeaning(Grid Goal)
{
    /// <summary>When the player clicked, in real time.</summary>
    public double ClickedAt { get; } = Game.Current.Clock.RealTime;

    /// <summary>
    /// Whether it is a blow, also at somebody who has just gone: he doesn't want to get to the goal. Then the next
    /// click with a mouse that rests is one more blow there (<see cref="RoomClick.StruckCell"/>), and scenery doesn't
    /// answer by its own knock (<see cref="ClickReader.Take"/>).
    /// </summary>
    public abstract bool IsBlow { get; }

    /// <summary>
    /// Whether an impatient second click means the same as long as the hero is on his way there, though the view has
    /// moved under the mouse. For a blow that goes on once he is there (<see cref="RoomClick.SameBlow"/>). A foe moves,
    /// too, so a blow at him is looked for anew.
    /// </summary>
    public virtual bool MeansSameOnTheWay => true;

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
        ?? click.SameBlow
        ?? ClickedWall.Find(click)
        ?? ClickedCell.Find(click);

    /// <summary>
    /// What the hero does once the press has ended as a click; null if he only stops. Until then this is also asked to
    /// find out where that would lead, so it changes nothing.
    /// </summary>
    /// <param name="glance">What the player had seen when he pressed.</param>
    public abstract Errand? ErrandOf(PlayerController steering, Glance glance);
}
