using Engine;

/// <summary>
/// What a click means. Each kind has a class, which says on which errand it sends the hero, and a place in
/// <see cref="Of"/>.
/// </summary>
/// <remarks>
/// Many click once more at the same place, and the view may have moved under the mouse since. So unless that leads out
/// of the red, it goes on with the last click for a while. After that it is read anew. Each kind says so by
/// <see cref="Again"/>:
/// <code>
/// The last click meant         One more means         until
/// a cell                       the same, in a fight   he can be seen to be on his way
/// a thing                      the same               the hand pauses, or the hero has stopped for a while
/// what lies behind a barrier   that he breaks it      he has got past it
/// a cracked wall beside him    one more blow          the mouse moves
/// a foe beside him             one more blow          the mouse moves, or the hand pauses on a safe cell beside him
/// a foe further off            the same               the hand pauses
/// </code>
/// What has fallen to the last blow, or has left, is still struck at until a hand can have noticed it:
/// <see cref="ClickedBlow"/>, <see cref="ClickedWall"/>.
/// </remarks>
/// <param name="Goal">The cell that it means.</param>
abstract record ClickMeaning(Grid Goal)
{
    /// <summary>When it was clicked, in real time.</summary>
    readonly double _clickedAt = Game.Current.Clock.RealTime;

    /// <summary>
    /// Whether it is a blow, also at a foe that has just gone: the hero isn't to get to the goal. Then scenery there
    /// doesn't answer by its own knock, and one more click may go on with it in the red.
    /// </summary>
    public abstract bool IsBlow { get; }

    /// <summary>The foe that it means, as long as it lives; null for none.</summary>
    public virtual Enemy? Foe => null;

    /// <summary>
    /// Whether something is there that the hero can use, break or take. On bare floor, or on ice, clicks without end
    /// lead him further and further.
    /// </summary>
    bool IsAtThing =>
        Goal.GridEntity is IInteractable or GridFeature { IsBreakable: true }
        || Goal is { HasCovers: true, HasTrap: false };

    /// <summary>
    /// The first of these that there is; null where there is no floor. Out of the red comes before all that is to be
    /// struck or used.
    /// </summary>
    public static ClickMeaning? Of(RoomClick click)
    {
        ClickMeaning? again = click.Last?.Again(click);
        return ClickedRefuge.Find(click, again)
            ?? again
            ?? ClickedBlow.Find(click)
            ?? ClickedWall.Find(click)
            ?? ClickedBlow.FindPassed(click)
            ?? ClickedCell.Find(click);
    }

    /// <summary>
    /// What one more click means with a mouse that hasn't moved; null if it is read anew. It is also asked in the red,
    /// where that click saves nobody, and mustn't keep the hero there.
    /// </summary>
    public virtual ClickMeaning? Again(RoomClick click)
    {
        // In a fight an impatient hand clicks twice.
        bool isHasty = _clickedAt >= click.Glance.SeenAt && click.Hero.MoveSystem.IsMoving;
        if (isHasty && (PlayerController.MayFight || IsAtThing))
            return this;
        bool goesOn = IsBarred(click) || IsAtThing && click.IsOneOfMany && !IsOver(click);
        return click.Foe is null && goesOn ? this : null;
    }

    /// <summary>Whether the hero stands before what bars the way there, or has just broken it.</summary>
    protected bool IsBarred(RoomClick click) => click.Hero.thisController.Errands.Barrier.IsOnWayOf(this, click.Own);

    /// <summary>
    /// What the hero does once the press has ended as a click; null if he only stops. Until then this is also asked to
    /// find out where that would lead, so it changes nothing.
    /// </summary>
    /// <param name="glance">What the player had seen when pressing.</param>
    public abstract Errand? ErrandOf(PlayerController steering, Glance glance);

    /// <summary>
    /// Whether the hero is there, or beside it while he has to get away. Or he has stopped for so long that whoever
    /// still clicks on wants him to go further: many walk like that.
    /// </summary>
    bool IsOver(RoomClick click) =>
        Goal == click.Own
        || click.IsBeside(Goal) && click.Hero.IsEndangered
        || !click.Hero.MoveSystem.HasMovedWithin(HandSpeed.ReactionSeconds + HandSpeed.ClicksOnSeconds);
}
