using System.Numerics;
using Engine;

/// <summary>
/// Paper that rains over a victory. The place of each piece is computed from the clock alone, so there is nothing to
/// remember or to clean up.
/// </summary>
public sealed class Confetti : Shown
{
    public required Picture piece;
    public required Color[] colors;
    public int count = 36;
    public float size = 22,
        fallSeconds = 4.5f,
        swing = 46;

    double _start;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        float time = (float)(Clock.RealTime - _start);
        for (int i = 0; i < count; i++)
        {
            // Neighbours in the list fall far from each other.
            float part = i * 0.618034f % 1,
                fallen = time / fallSeconds * (0.75f + 0.5f * part) - i * 0.414214f % 1;
            if (fallen < 0)
                continue;
            fallen %= 1;
            float x = area.Least.X + area.Size.X * (i * 0.754878f % 1) + MathF.Sin(time * 2 + i) * swing,
                y = area.Most.Y - area.Size.Y * fallen;
            (float sin, float cos) = MathF.SinCos(time * (1 + part) + i);
            float wide = size / piece.Width,
                high = wide * 0.6f * MathF.Cos(time * (3 + part * 2) + i);
            Color color = colors[i % colors.Length];
            piece.Draw(
                into,
                new Look
                {
                    Place = new Matrix3x2(cos * wide, sin * wide, sin * high, -cos * high, x, y) * place,
                    Tint = color.WithAlpha(color.A * alpha * Math.Min(1, (1 - fallen) * 5)),
                }
            );
        }
    }

    protected override void Enabled() => _start = Clock.RealTime;
}
