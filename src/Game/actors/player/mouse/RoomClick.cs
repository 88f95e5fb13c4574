using System.Numerics;

/// <summary>A click into the room.</summary>
/// <param name="Seen">The place in the world that the player saw under the mouse when deciding to click.</param>
/// <param name="Now">The place that lies under the mouse by now, since the view may have moved.</param>
/// <param name="Own">The cell on which the hero stands.</param>
/// <param name="Last">What the click before meant; null if the mouse points elsewhere by now.</param>
/// <param name="Glance">What else the player had seen when deciding to click.</param>
readonly record struct RoomClick(Vector2 Seen, Vector2 Now, Player Hero, Grid Own, ClickMeaning? Last, Glance Glance)
{
    public Grid? Cell => GridRepository.Instance.CellAt(Seen);

    /// <summary>
    /// The cell beside the hero that the last click was to strike; null for none. A mouse at rest still means it, though
    /// it may be on the face of who stood there.
    /// </summary>
    public Grid? StruckCell => Last is { IsBlow: true, Goal: var struck } && IsBeside(struck) ? struck : null;

    /// <inheritdoc cref="ClickMeaning.Aim"/>
    public Vector2 AimAtMouse => ChargeAim.ToMouse(Seen, Hero);

    /// <inheritdoc cref="ClickMeaning.Aim"/>
    public Vector2 AimAt(Grid cell) => ChargeAim.ToCell(cell, Seen, Hero, Own);

    public bool IsBeside(Grid cell) => cell.StepsTo(Own) == 1;
}
