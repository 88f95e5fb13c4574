/*
 * Holds the rectangle arithmetic that boxes and layouts place and mask with, y upwards, each
 * operation returning a new area.
 */
using System.Numerics;

namespace Engine;

/// <summary>A rectangle by its lower left corner and its size.</summary>
public readonly record struct Area(Vector2 Least, Vector2 Size)
{
    public Vector2 Most => Least + Size;
    public Vector2 Middle => Least + Size / 2;

    /// <summary>
    /// The left and lower edges belong to the area, the right and upper ones don't, so a point on
    /// the border of two neighbours lies in one only.
    /// </summary>
    public bool Contains(Vector2 point) =>
        point.X >= Least.X && point.Y >= Least.Y && point.X < Most.X && point.Y < Most.Y;

    public bool Touches(in Area other) =>
        Least.X < other.Most.X && Least.Y < other.Most.Y && other.Least.X < Most.X && other.Least.Y < Most.Y;

    /// <summary>Around both.</summary>
    public Area With(in Area other)
    {
        Vector2 least = Vector2.Min(Least, other.Least);
        return new(least, Vector2.Max(Most, other.Most) - least);
    }

    public Area Shrink(in Edges edges) =>
        new(
            Least + new Vector2(edges.Left, edges.Bottom),
            Vector2.Max(Vector2.Zero, Size - new Vector2(edges.Left + edges.Right, edges.Top + edges.Bottom))
        );

    /// <summary>
    /// Two opposite corners are enough as long as the matrix doesn't turn; Min and Abs keep the
    /// size positive when it mirrors.
    /// </summary>
    public Area Moved(in Matrix3x2 by)
    {
        Vector2 a = Vector2.Transform(Least, by),
            b = Vector2.Transform(Most, by);
        return new(Vector2.Min(a, b), Vector2.Abs(b - a));
    }

    public Area Cut(in Area by)
    {
        Vector2 least = Vector2.Max(Least, by.Least);
        // Without the clamp, areas that lie apart would give a negative size.
        return new(least, Vector2.Max(Vector2.Zero, Vector2.Min(Most, by.Most) - least));
    }
}
