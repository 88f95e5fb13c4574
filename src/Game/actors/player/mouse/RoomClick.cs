using System.Numerics;
using Engine;

/// <summary>
/// A click into the room. Until the mouse points elsewhere (<see cref="ClickReader.ForgetClick"/>), it may go on with
/// the last one: see <see cref="ClickMeaning"/>. What a blow too many must not do, <see cref="HeroBlows"/> list.
/// </summary>
/// <param name="Seen">The place in the world that the player saw under the mouse when deciding to click.</param>
/// <param name="Now">The place that lies under the mouse by now, since the view may have moved.</param>
/// <param name="Last">What the click before meant; null if the mouse points elsewhere by now.</param>
/// <param name="Own">The cell on which the hero stands.</param>
/// <param name="Glance">What else the player had seen when deciding to click.</param>
readonly record struct RoomClick(Vector2 Seen, Vector2 Now, Player Hero, Grid Own, ClickMeaning? Last, Glance Glance)
{
    public Grid? Cell => GridRepository.Instance.CellAt(Seen);

    /// <summary>
    /// The cell beside the hero that the last click was to strike; null for none. This one means it, too, though the
    /// mouse may be on the face of who stood there.
    /// </summary>
    public Grid? StruckCell => Last is { IsBlow: true, Goal: var struck } && IsBeside(struck) ? struck : null;

    /// <summary>
    /// The foe who is seen there; null for none. The mouse may also have followed him until now, or rest where he is
    /// just setting out from.
    /// </summary>
    public Enemy? SeenFoe => SeenFoes.At(Seen) ?? SeenFoes.At(Now) ?? Cell?.GridEntity as Enemy;

    /// <summary>Whether the mouse still rests where the last click was, however long ago that is.</summary>
    public bool MouseRests => Last is not null;

    /// <summary>Whether the hand clicks on and on there, without a pause.</summary>
    public bool IsOneOfMany => MouseRests && !Game.Own<RestingHands>().HavePaused;

    public bool IsBeside(Grid cell) => cell.StepsTo(Own) == 1;
}
