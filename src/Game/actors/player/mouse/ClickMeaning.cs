using Engine;

/// <summary>
/// What a click means. Each kind has a class, which says on which errand it sends the hero, and a place in
/// <see cref="Of"/>.
/// </summary>
/// <remarks>
/// Many click once more at the same place, and the view may have moved under the mouse since. Unless that leads out of
/// the red, it goes on with the last click for a while. After that it is read anew.
/// <code>
/// The last click meant           It means               until                                 says
/// a cell, a thing                the same, in a fight   he can be seen to be on his way       Again
/// what lies behind a barrier     that he breaks it      he has broken it, and once more       AgainWithoutFoe
/// a cracked wall beside him      one more blow          the mouse moves                       AgainWithoutFoe
/// a wall that has just fallen    a blow at nobody       the hand pauses, then a step there    ClickedWall.ErrandOf
/// a foe beside him               one more blow          the mouse moves                       Again
/// a foe who has gone round him   one more blow          the mouse moves, or the hand pauses
///                                                       on a free cell beside the hero        Again
/// a foe further off              the same blow          the hand pauses                       Again
/// a foe who has gone or fallen   a blow at nobody       a hand can have noticed it            ClickedGap
/// </code>
/// </remarks>
/// <param name="Goal">The cell that it means.</param>
abstract record ClickMeaning(Grid Goal)
{
    /// <summary>When the player clicked, in real time.</summary>
    public double ClickedAt { get; private init; } = Game.Current.Clock.RealTime;

    /// <summary>
    /// Whether it is a blow, also at somebody who has just gone: he doesn't want to get to the goal. Then one more
    /// click may mean that cell though the mouse is on a face (<see cref="RoomClick.Foe"/>), also in the red,
    /// and scenery there doesn't answer by its own knock.
    /// </summary>
    public abstract bool IsBlow { get; }

    /// <summary>The foe whom it means, as long as he lives; null for none.</summary>
    public virtual Enemy? Foe => null;

    /// <summary>The first of these that there is; null where there is no floor.</summary>
    public static ClickMeaning? Of(RoomClick click)
    {
        ClickMeaning? again = click.Last?.Again(click);
        // Out of the red comes before all that is to be struck or used.
        return ClickedRefuge.Find(click, again)
            ?? again
            ?? ClickedBlow.Find(click)
            ?? ClickedWall.Find(click)
            ?? ClickedCell.Find(click);
    }

    /// <summary>
    /// What one more click means with a mouse that hasn't moved; null if it is to be read anew, or is for no foe.
    /// Mostly it means the same until the player can have seen the hero set out: in a fight an impatient hand clicks
    /// twice.
    /// It is also asked in the red, where that click saves nobody, and mustn't keep the hero there.
    /// </summary>
    public virtual ClickMeaning? Again(RoomClick click)
    {
        if (ClickedAt >= click.Glance.SeenAt && click.Hero.MoveSystem.IsMoving && PlayerController.MayFight)
            return this;
        return click.Foe is null && IsBarred(click) ? this : null;
    }

    /// <summary>Whether he stands before what bars the way there, which he breaks, or has just broken it.</summary>
    protected bool IsBarred(RoomClick click) => click.Hero.thisController.Errands.Barrier.IsOnWayOf(this, click.Own);

    /// <summary>
    /// What the hero does once the press has ended as a click; null if he only stops. Until then this is also asked to
    /// find out where that would lead, so it changes nothing.
    /// </summary>
    /// <param name="glance">What the player had seen when he pressed.</param>
    public abstract Errand? ErrandOf(PlayerController steering, Glance glance);
}
