using System.Numerics;

/// <summary>The button of the mouse, held over the room.</summary>
/// <param name="Way">The way in which the hero charges by it.</param>
/// <param name="Click">What it means if it is let go soon.</param>
/// <param name="Place">Where it began, on the canvas.</param>
readonly record struct MousePress(Direction Way, ClickMeaning Click, Vector2 Place, Glance Glance)
{
    /// <summary>A mouse that has moved so far was moved on purpose, in canvas units. Hands tremble.</summary>
    public const float Moved = 24;

    public bool HasMovedTo(Vector2 place) => Vector2.Distance(place, Place) > Moved;
}
