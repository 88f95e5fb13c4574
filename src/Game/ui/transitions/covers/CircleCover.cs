using System.Numerics;
using Engine;

/// <summary>The dark closes in from all sides until only a ring of embers is left, and then nothing.</summary>
public sealed class CircleCover : CoverImage
{
    const int Pieces = 36;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (Offset <= 0) return;
        Color dark = tint.WithAlpha(tint.A * alpha);
        Vector2 middle = area.Middle;
        float radius = (1 - Offset) * (area.Size.Length() / 2 + 40), reach = area.Size.X;
        if (radius < 1) Fill(into, place, area.Least, area.Most, dark);
        else
        {
            Fill(into, place, new(area.Least.X, middle.Y + radius - 1), area.Most, dark);
            Fill(into, place, area.Least, new(area.Most.X, middle.Y - radius + 1), dark);
            for (int i = 0; i < Pieces; i++)
            {
                (Vector2 lower, Vector2 upper) = (OnRing(i), OnRing(i + 1));
                FillBeside(into, place, middle + lower, middle + upper, reach, dark);
                FillBeside(into, place, middle + lower * new Vector2(-1, 1), middle + upper * new Vector2(-1, 1), -reach, dark);
            }
        }
        for (int i = 0; i < Pieces && radius >= 1; i++)
        {
            (Vector2 lower, Vector2 upper) = (OnRing(i), OnRing(i + 1));
            Ember(into, place, middle + lower, middle + upper, alpha);
            Ember(into, place, middle + lower * new Vector2(-1, 1), middle + upper * new Vector2(-1, 1), alpha);
        }
        // In front of the last of the ring.
        DrawLife(into, area, place, alpha * Math.Clamp(Offset * 6 - 5, 0, 1));

        // From the lowest point up along the right side.
        Vector2 OnRing(int piece)
        {
            (float sin, float cos) = MathF.SinCos((piece / (float)Pieces - 0.5f) * MathF.PI);
            return new Vector2(cos, sin) * radius;
        }
    }
}
