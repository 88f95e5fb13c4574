using System.Numerics;
using Engine;

/// <summary>
/// A dark sheet with a burning edge that is drawn across the screen, and away again on the other side.
/// </summary>
public sealed class ScrollCover : CoverImage
{
    const int Pieces = 96;

    /// <summary>How much the edge bends: in long rolling waves, and in small notches from the fire.</summary>
    const float Roll = 117,
        Notch = 34;

    /// <summary>How far beyond the screen the sheet begins, so that none of these bends is seen too early.</summary>
    const float Margin = 90;

    /// <summary>What is drawn on the sheet appears from this part of the way on, and that much faster.</summary>
    const float LifeFrom = 0.5f,
        LifeSpeed = 2.4f;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (Offset <= 0)
            return;
        // While it closes, its right edge moves across the screen; while it opens, its left edge does.
        float wide = area.Size.X + 2 * Margin,
            edge = area.Least.X - Margin + wide * (Flip ? 1 - Offset : Offset),
            reach = Flip ? 2 * wide : -2 * wide;
        Color dark = tint.WithAlpha(tint.A * alpha);
        float time = Time;
        Span<Vector2> points = stackalloc Vector2[Pieces + 1];
        for (int i = 0; i <= Pieces; i++)
        {
            float up = i / (float)Pieces;
            float bend =
                Roll * (Noise.At(up * 6, time * 1.2f) - 0.5f) + Notch * (Noise.At(up * 21, time * 2.5f) - 0.5f);
            points[i] = new(edge + bend, area.Least.Y + up * area.Size.Y);
        }
        for (int i = 0; i < Pieces; i++)
            into.FillBeside(place, points[i], points[i + 1], reach, dark);
        // All that is drawn on the sheet moves with it.
        Area sheet = area with { Least = area.Least + new Vector2((Flip ? 1 : -1) * (1 - Offset) * wide, 0) };
        float life = alpha * Math.Clamp((Offset - LifeFrom) * LifeSpeed, 0, 1);
        DrawLife(into, sheet, place, life);
        if (life > 0 && IsNight && !IsEmpty)
            ShadeToEdge(
                into,
                place,
                points,
                Flip ? sheet.Least.X : sheet.Most.X,
                CoverRun.GroundOf(sheet),
                ShadeOf(life)
            );
        if (Offset < 1)
            Burn(into, place, points, alpha);
    }

    /// <summary>
    /// Darkens the ground between its straight end and the wavy edge of the sheet, which would be brighter otherwise.
    /// </summary>
    static void ShadeToEdge(
        SpriteList into,
        in Matrix3x2 place,
        ReadOnlySpan<Vector2> edge,
        float side,
        float ground,
        Color shade
    )
    {
        for (int i = 0; edge[i].Y < ground; i++)
        {
            float wave = (edge[i].X + edge[i + 1].X) / 2;
            into.Fill(
                place,
                new(Math.Min(wave, side), edge[i].Y),
                new(Math.Max(wave, side), Math.Min(edge[i + 1].Y, ground)),
                shade
            );
        }
    }
}
