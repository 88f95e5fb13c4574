/*
 * Fly only stores the moment of a stroke, and Draw turns its age into a place, size and tint for
 * each spark, using the spark's index in place of chance. A new stroke replaces the old one, so
 * sparks still in the air start over.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Sparks that fly from a tool at each stroke. Their places are computed from the time alone, so there is nothing to
/// remember.
/// </summary>
public sealed class ToolSparks : Shown
{
    const float Gravity = 2200,
        LeastAngle = 0.25f;

    public required Picture piece;
    /// <summary>
    /// Needs at least one entry while `count` is above 0, since the index is taken modulo its
    /// length.
    /// </summary>
    public required Color[] colors;
    public int count = 26;
    public float size = 34,
        seconds = 0.55f,
        speed = 1150;

    double? _since;

    public void Fly() => _since = Clock.RealTime;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (_since is not { } since)
            return;
        float time = (float)(Clock.RealTime - since);
        if (time > seconds)
            return;
        float left = 1 - time / seconds;
        for (int i = 0; i < count; i++)
        {
            // Neighbours in the list fly apart.
            float angle = float.Lerp(LeastAngle, MathF.PI - LeastAngle, i * 0.618034f % 1),
                fast = speed * (0.4f + 0.6f * (i * 0.754878f % 1));
            (float sin, float cos) = MathF.SinCos(angle);
            // Gravity is subtracted because y grows upwards here. Spark 0 leaves at 0.25 radians
            // with 0.4 * 1150 = 460.
            float x = area.Middle.X + cos * fast * time,
                y = area.Middle.Y + sin * fast * time - Gravity * time * time / 2,
                wide = size * left / piece.Width;
            Color color = colors[i % colors.Length];
            // Opaque until a third of the time is left, about 0.37 of 0.55 seconds.
            piece.Draw(
                into,
                new Look
                {
                    Place = new Matrix3x2(wide, 0, 0, -wide, x, y) * place,
                    Tint = color.WithAlpha(color.A * alpha * Math.Min(1, left * 3)),
                }
            );
        }
    }

    /// <summary>
    /// Otherwise a quick return would show the rest of the burst.
    /// </summary>
    protected override void Disabled() => _since = null;
}
