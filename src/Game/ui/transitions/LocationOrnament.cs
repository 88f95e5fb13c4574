using System.Numerics;
using Engine;

/// <summary>
/// A line of light that grows out of the middle below the name of a place, on a breath of night, and closes again with
/// it.
/// </summary>
public sealed class LocationOrnament : Shown
{
    const float GrowSeconds = 0.7f,
        CloseSeconds = 0.4f,
        LettersPerSecond = 30;

    public Color night = Color.Parse("#150c22"),
        torch = Color.Parse("#ffb04a"),
        flame = Color.Parse("#fff0a8");

    double _start = double.NegativeInfinity,
        _end = double.NegativeInfinity;

    public bool IsOpen => Clock.RealTime < _end;

    public void Open(int letters, float holdSeconds) =>
        (_start, _end) = (Clock.RealTime, Clock.RealTime + letters / LettersPerSecond + Math.Max(0, holdSeconds) + 0.2);

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        float open =
            Ease.OutCubic.At(Math.Clamp((float)(Clock.RealTime - _start) / GrowSeconds, 0, 1))
            * (1 - Math.Clamp((float)(Clock.RealTime - _end) / CloseSeconds, 0, 1));
        if (open <= 0 || alpha <= 0)
            return;
        Vector2 middle = area.Middle;
        Put(
            into,
            place,
            middle + new Vector2(0, 50),
            new Vector2(1500, 520) * new Vector2(0.6f + 0.4f * open, 1),
            SpriteKind.Light,
            night.WithAlpha(0.85f * open * alpha),
            0
        );
        float half = area.Size.X / 2 * open;
        Put(
            into,
            place,
            middle,
            new(half * 2.3f, 60),
            SpriteKind.Light,
            torch.WithAlpha(0.5f * open * alpha),
            byte.MaxValue
        );
        Put(into, place, middle, new(half * 2 + 8, 12), SpriteKind.Plain, night.WithAlpha(open * alpha), 0);
        Put(into, place, middle, new(half * 2, 4), SpriteKind.Plain, torch.WithAlpha(open * alpha), 0);
        foreach (float at in (ReadOnlySpan<float>)[-half, 0, half])
        {
            float size = at == 0 ? 26 : 14;
            Diamond(into, place, middle + new Vector2(at, 0), size + 10, night.WithAlpha(open * alpha));
            Diamond(into, place, middle + new Vector2(at, 0), size, (at == 0 ? flame : torch).WithAlpha(open * alpha));
        }
    }

    static void Diamond(SpriteList into, in Matrix3x2 place, Vector2 middle, float size, Color color) =>
        into.Put(
            place,
            middle,
            new(size / 2, size / 2),
            new(size / 2, -size / 2),
            new SpriteRecord { Kind = SpriteKind.Plain, Tint = color.Packed }
        );

    static void Put(
        SpriteList into,
        in Matrix3x2 place,
        Vector2 middle,
        Vector2 size,
        SpriteKind kind,
        Color color,
        byte additive
    ) =>
        into.Put(
            place,
            middle,
            new(size.X / 2, 0),
            new(0, -size.Y / 2),
            new SpriteRecord
            {
                Right = 1,
                Bottom = 1,
                Kind = kind,
                Tint = color.Packed,
                Additive = additive,
            }
        );
}
