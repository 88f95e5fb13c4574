using System.Numerics;

namespace Engine;

/// <summary>
/// From places in the tree, where y goes up, to the drawing list, where it goes down from the upper edge of the canvas.
/// </summary>
public readonly record struct View(Vector2 Middle, float UnitsPerCell)
{
    /// <summary>How far the window shows the world around the middle, in units of the canvas.</summary>
    public Vector2 Reach { get; init; } = new(CanvasFit.Width / 2, CanvasFit.Height / 2);

    /// <summary>For screens: their units are those of the canvas already.</summary>
    public static View Screen => new(CanvasFit.Middle, 1);

    public Vector2 ToList(Vector2 place) =>
        new(
            CanvasFit.Width / 2 + (place.X - Middle.X) * UnitsPerCell,
            CanvasFit.Height / 2 - (place.Y - Middle.Y) * UnitsPerCell
        );

    public Matrix3x2 Matrix =>
        new(
            UnitsPerCell,
            0,
            0,
            -UnitsPerCell,
            CanvasFit.Width / 2 - Middle.X * UnitsPerCell,
            CanvasFit.Height / 2 + Middle.Y * UnitsPerCell
        );
}
