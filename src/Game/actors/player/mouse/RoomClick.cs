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
    /// <summary>The foe that was seen under the mouse a moment ago and has moved on; null for none.</summary>
    public Enemy? Passed { get; init; }

    public Grid? Cell => GridRepository.Instance.CellAt(Seen);

    /// <summary>
    /// The foe that is there now; null for none. The mouse may also have gone with the view, or rest where the foe is
    /// just setting out from.
    /// </summary>
    public Enemy? Foe => SeenFoes.At(Seen) ?? SeenFoes.At(Now) ?? Cell?.GridEntity as Enemy;

    /// <summary>
    /// The cell beside the hero that the last click was to strike; null for none. The view may have moved since.
    /// </summary>
    public Grid? StruckCell => Last is { IsBlow: true, Goal: var struck } && IsBeside(struck) ? struck : null;

    /// <summary>Whether the hand clicks on and on at one place, without a pause.</summary>
    public bool IsOneOfMany => Last is not null && !Game.Own<RestingHands>().HavePaused;

    /// <summary>Whether it is on a free, safe cell beside the hero, where he may be to step.</summary>
    public bool IsOnWayOut => Cell is { } cell && IsBeside(cell) && Refuge.IsAt(cell);

    public bool IsBeside(Grid cell) => cell.StepsTo(Own) == 1;
}
