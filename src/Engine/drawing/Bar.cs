using System.Numerics;

namespace Engine;

/// <summary>A plain rectangle in the world. It begins at the place of its object and grows to the right.</summary>
public sealed class Bar : Drawn
{
    /// <summary>In cells.</summary>
    public Vector2 size = new(1, 0.1f);

    /// <summary>
    /// In cells. Unless the bar is empty, it is drawn at least so long, or the last bit couldn't be seen.
    /// </summary>
    public float leastLength;

    /// <summary>Gives all bars of a gauge the same alpha. Those that it doesn't have may be null.</summary>
    public static void Show(float alpha, params ReadOnlySpan<Bar?> gauge)
    {
        foreach (Bar? bar in gauge)
            if (bar is not null)
                bar.tint = bar.tint.WithAlpha(alpha);
    }

    public override void Draw(SpriteList into, in View view)
    {
        if (size.X <= 0 || tint.A <= 0)
            return;
        Matrix3x2 place = Object.ToWorld;
        float height = Vector2.TransformNormal(new(0, size.Y), place).Length();
        into.Add(
            SpriteRecord.Line(
                view.ToList(place.Translation),
                view.ToList(Vector2.Transform(new(Math.Max(size.X, leastLength), 0), place)),
                height * view.UnitsPerCell,
                tint
            )
        );
    }
}
