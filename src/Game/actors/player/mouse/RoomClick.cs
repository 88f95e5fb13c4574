using System.Numerics;
using Engine;

/// <summary>
/// A click into the room. Until the mouse points elsewhere (<see cref="ClickReader.ForgetClick"/>), it may go on with
/// the last one. All that follows from this stands here, in the order in which the kinds of clicks ask for it. What a
/// blow too many must not do, <see cref="HeroBlows"/> list.
/// </summary>
/// <param name="Seen">The place in the world that the player saw under the mouse when deciding to click.</param>
/// <param name="Now">The place that lies under the mouse by now, since the view may have moved.</param>
/// <param name="Own">The cell on which the hero stands.</param>
/// <param name="Glance">What else the player had seen when deciding to click.</param>
readonly record struct RoomClick(Vector2 Seen, Vector2 Now, Player Hero, Grid Own, ClickMeaning? Last, Glance Glance)
{
    /// <summary>What the click before meant; null if the mouse points elsewhere by now.</summary>
    ClickMeaning? Last { get; } = Last;

    public Grid? Cell => GridRepository.Instance.CellAt(Seen);

    /// <summary>
    /// The way that the last click has begun, if this one means the same: in a fight an impatient hand clicks twice.
    /// Else null, also once the player has seen him set out: the view goes with him, so the mouse points further on.
    /// </summary>
    public ClickMeaning? SameStep =>
        Last is { StaysThere: true }
        && Last.ClickedAt >= Glance.SeenAt
        && Hero.MoveSystem.IsMoving
        && PlayerController.MayFight
            ? Last
            : null;

    /// <summary>
    /// The cell beside the hero that the last click was to strike; null for none. This one means it, too, though the
    /// mouse may be on the face of who stood there.
    /// </summary>
    public Grid? StruckCell => Last is { IsBlow: true, Goal: var struck } && IsBeside(struck) ? struck : null;

    /// <summary>
    /// The foe beside the hero at whom this click is one more blow: whoever stands on that cell by now, or the same one
    /// on another side of the hero. Null for none, also where the mouse is on a free cell beside him, since that may be
    /// a step.
    /// </summary>
    public Enemy? StruckFoe =>
        StruckCell?.GridEntity is Enemy standing ? standing
        : Cell is { IsFree: true } free && IsBeside(free) ? null
        : Last?.Foe is { } foe && HuntErrand.SideOf(foe, Own) is not null ? foe
        : null;

    /// <summary>
    /// The foe who is seen there; null for none. The mouse may also have followed him until now, or rest where he is
    /// just setting out from.
    /// </summary>
    public Enemy? SeenFoe => SeenFoes.At(Seen) ?? SeenFoes.At(Now) ?? Cell?.GridEntity as Enemy;

    /// <summary>
    /// The last click if it was a blow at a thing that is beside the hero: this one means the same. The view has moved
    /// since, so it might miss that. Also long after the thing has gone: a step into its gap costs nothing, but behind
    /// a wall the mouse may point at an elevator by now.
    /// </summary>
    public ClickMeaning? SameBlow => Last is { StaysThere: true } && StruckCell is not null ? Last : null;

    /// <summary>
    /// What bars the way on which the last click has sent him, if it is beside him by now: this one breaks it. Null for
    /// nothing.
    /// </summary>
    public Grid? Barrier =>
        Last is not null && Hero.thisController.Errands.Barrier.CellBefore(Last) is { } bar && IsBeside(bar)
            ? bar
            : null;

    /// <summary>Whether the mouse still rests where the last click was, however long ago that is.</summary>
    public bool MouseRests => Last is not null;

    /// <summary>Whether the hand clicks on and on there, without a pause.</summary>
    public bool IsOneOfMany => MouseRests && !Game.Own<RestingHands>().HavePaused;

    public bool IsBeside(Grid cell) => cell.StepsTo(Own) == 1;
}
