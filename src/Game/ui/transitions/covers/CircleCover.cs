using System.Numerics;
using Engine;

/// <summary>The dark closes in from all sides until only a ring of embers is left, and then nothing.</summary>
public sealed class CircleCover : CoverImage
{
    const int Pieces = 48;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (Offset <= 0)
            return;
        Color dark = tint.WithAlpha(tint.A * alpha);
        Vector2 middle = area.Middle;
        float radius = (1 - Offset) * (area.Size.Length() / 2 + 40),
            reach = 2 * area.Size.X,
            time = Time;
        if (radius < 1)
            into.Fill(place, area.Least, area.Most, dark);
        else
        {
            into.Fill(place, new(area.Least.X, middle.Y + radius - 1), area.Most, dark);
            into.Fill(place, area.Least, new(area.Most.X, middle.Y - radius + 1), dark);
            Span<Vector2> ring = stackalloc Vector2[2 * Pieces + 1];
            for (int i = 0; i < ring.Length; i++)
                ring[i] = middle + OnRing(i);
            for (int i = 0; i < Pieces; i++)
            {
                into.FillBeside(place, ring[i], ring[i + 1], reach, dark);
                into.FillBeside(place, ring[^(i + 1)], ring[^(i + 2)], -reach, dark);
            }
            Burn(into, place, ring, alpha);
        }
        // In front of what is left of the ring.
        DrawLife(into, area, place, alpha * Math.Clamp(Offset * 6 - 5, 0, 1));

        // From the lowest point up along the right side, and down again on the left.
        Vector2 OnRing(int piece)
        {
            (float sin, float cos) = MathF.SinCos((piece / (float)Pieces - 0.5f) * MathF.PI);
            // The edge is uneven only sideways, since the dark above and below the ring ends in a straight line.
            float bite = 1 + 0.06f * (Noise.At(cos * 3 + 8, sin * 3 + time) - 0.5f);
            return new Vector2(cos * bite, sin) * radius;
        }
    }
}
