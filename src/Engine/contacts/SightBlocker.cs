using System.Numerics;

namespace Engine;

/// <summary>A polygon that nobody sees through.</summary>
public sealed class SightBlocker : Component
{
    /// <summary>
    /// Three points with a triangle this flat between them (twice its area) count as lying on one line, or rounding
    /// would let a line of sight slip past a corner that it touches.
    /// </summary>
    const float Flat = 0.0001f;

    /// <summary>
    /// Far more than rounding can be off, so that a line which only touches the polygon counts as near.
    /// </summary>
    const float Margin = 0.01f;

    public Vector2[] points = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)];

    protected override void Enabled() => Game.Contacts.Add(this);

    protected override void Disabled() => Game.Contacts.Remove(this);

    /// <summary>Touching a corner or an edge counts too.</summary>
    public bool Blocks(Vector2 from, Vector2 to)
    {
        Matrix3x2 world = Object.ToWorld;
        if (!IsNear(from, to, world))
            return false;
        Vector2 before = Vector2.Transform(points[^1], world);
        bool inside = false;
        foreach (Vector2 point in points)
        {
            Vector2 corner = Vector2.Transform(point, world);
            if (Meet(from, to, before, corner))
                return true;
            // A line that begins inside the polygon has an odd number of edges to its right.
            if (
                (corner.Y > from.Y) != (before.Y > from.Y)
                && from.X < (before.X - corner.X) * (from.Y - corner.Y) / (before.Y - corner.Y) + corner.X
            )
                inside = !inside;
            before = corner;
        }
        return inside;
    }

    /// <summary>Most blockers lie elsewhere, so this saves most of the work.</summary>
    bool IsNear(Vector2 from, Vector2 to, in Matrix3x2 world)
    {
        Vector2 least = new(float.MaxValue),
            most = new(float.MinValue),
            margin = new(Margin);
        foreach (Vector2 point in points)
        {
            Vector2 corner = Vector2.Transform(point, world);
            (least, most) = (Vector2.Min(least, corner), Vector2.Max(most, corner));
        }
        Vector2 low = Vector2.Min(from, to) - margin,
            high = Vector2.Max(from, to) + margin;
        return least.X < high.X && least.Y < high.Y && most.X > low.X && most.Y > low.Y;
    }

    static bool Meet(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
    {
        float side1 = Side(a, b, c),
            side2 = Side(a, b, d),
            side3 = Side(c, d, a),
            side4 = Side(c, d, b);
        if (side1 == 0 && side2 == 0)
            return Math.Max(Math.Min(a.X, b.X), Math.Min(c.X, d.X)) <= Math.Min(Math.Max(a.X, b.X), Math.Max(c.X, d.X))
                && Math.Max(Math.Min(a.Y, b.Y), Math.Min(c.Y, d.Y)) <= Math.Min(Math.Max(a.Y, b.Y), Math.Max(c.Y, d.Y));
        return side1 * side2 <= 0 && side3 * side4 <= 0;
    }

    /// <summary>
    /// Above 0 when the point lies to the left of the line, below 0 to the right, and 0 on it.
    /// </summary>
    static float Side(Vector2 a, Vector2 b, Vector2 point)
    {
        float side = (b.X - a.X) * (point.Y - a.Y) - (b.Y - a.Y) * (point.X - a.X);
        return MathF.Abs(side) <= Flat ? 0 : side;
    }
}
