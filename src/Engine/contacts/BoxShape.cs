/*
 * Turns a box into a middle and two half axes in the world, either from its object in Place or
 * directly through SetWorld for the area of a query.
 */
using System.Numerics;

namespace Engine;

public sealed class BoxShape : Shape
{
    public Vector2 size = Vector2.One;

    /// <summary>Degrees, on top of the object's own angle.</summary>
    public float angle;

    internal override void Place()
    {
        Matrix3x2 world = Object.ToWorld;
        (float sin, float cos) = angle == 0 ? (0, 1) : MathF.SinCos(angle * MathF.PI / 180);
        SetWorld(
            Vector2.Transform(offset, world),
            Vector2.TransformNormal(new Vector2(cos, sin) * size.X / 2, world),
            Vector2.TransformNormal(new Vector2(-sin, cos) * size.Y / 2, world)
        );
    }

    internal void SetWorld(Vector2 middle, Vector2 right, Vector2 up)
    {
        Middle = middle;
        Right = right;
        Up = up;
        // Half axes (1, 1) and (-1, 1) reach 2 each way, so the bounds hold every corner.
        Vector2 reach = Vector2.Abs(right) + Vector2.Abs(up);
        (Least, Most) = (middle - reach, middle + reach);
    }
}
