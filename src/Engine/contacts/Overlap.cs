/*
 * Tests whether two shapes overlap and finds the point of a shape that is closest to another
 * point. Upright bounds rule out distant pairs first, then the kinds of shape choose the exact
 * test. It reads only world values, so Place or SetWorld must have run before.
 */
using System.Numerics;

namespace Engine;

/// <summary>Whether two shapes share some room. Touching edges don't count.</summary>
static class Overlap
{
    public static bool Of(Shape a, Shape b)
    {
        if (a.Most.X <= b.Least.X || b.Most.X <= a.Least.X || a.Most.Y <= b.Least.Y || b.Most.Y <= a.Least.Y)
            return false;
        if (a is CircleShape && b is CircleShape)
            return Vector2.DistanceSquared(a.Middle, b.Middle) < (a.Radius + b.Radius) * (a.Radius + b.Radius);
        // Swapped once, so that below this a is a box.
        if (a is CircleShape)
            return Of(b, a);
        if (b is CircleShape)
            return Vector2.DistanceSquared(Closest(a, b.Middle), b.Middle) < b.Radius * b.Radius;
        Vector2 between = b.Middle - a.Middle;
        // Boxes are apart if any of their edge directions separates them. An axis of zero length
        // always does, so a box without width or height meets no other box.
        return !Separates(a.Right, between, a, b)
            && !Separates(a.Up, between, a, b)
            && !Separates(b.Right, between, a, b)
            && !Separates(b.Up, between, a, b);
    }

    public static Vector2 Closest(Shape shape, Vector2 point)
    {
        Vector2 away = point - shape.Middle;
        // A point at the very middle returns here, before Normalize would divide by zero.
        if (shape is CircleShape)
            return away.Length() <= shape.Radius ? point : shape.Middle + Vector2.Normalize(away) * shape.Radius;
        // With a half axis of (2, 0), a point 3 along it is clamped to the edge at 2, while one at
        // 1 stays.
        return shape.Middle + shape.Right * Along(away, shape.Right) + shape.Up * Along(away, shape.Up);
    }

    /// <summary>How far along a half axis the point lies, from -1 to 1.</summary>
    static float Along(Vector2 away, Vector2 half) =>
        half == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(away, half) / half.LengthSquared(), -1, 1);

    /// <summary>Whether the two shapes lie apart when both are projected onto this axis.</summary>
    static bool Separates(Vector2 axis, Vector2 between, Shape a, Shape b) =>
        Math.Abs(Vector2.Dot(between, axis))
        >= Math.Abs(Vector2.Dot(a.Right, axis))
            + Math.Abs(Vector2.Dot(a.Up, axis))
            + Math.Abs(Vector2.Dot(b.Right, axis))
            + Math.Abs(Vector2.Dot(b.Up, axis))
            - 1e-5f;
}
