/*
 * Draws a caption's ornament from two points in real time, which Open sets and Draw compares with
 * the clock. No routine or update runs: each drawing works out anew how far the line has grown or
 * closed. IsOpen turns false when the closing begins, so the ornament is still seen for
 * CloseSeconds after that.
 */
using System.Numerics;
using Engine;

/// <summary>
/// A line of light below the name of a place, on a soft dark ground. It grows out of the middle, and closes again when
/// the name goes.
/// </summary>
public sealed class LocationOrnament : Shown
{
    const float GrowSeconds = 0.7f,
        CloseSeconds = 0.4f,
        NightWidth = 1500,
        NightHeight = 520,
        MiddleDiamond = 26,
        EndDiamond = 14;

    public Color night = Color.Parse("#150c22"),
        torch = Color.Parse("#ffb04a"),
        flame = Color.Parse("#fff0a8");

    /// <summary>
    /// Infinitely long ago counts as grown and fully closed, so nothing is drawn before the first
    /// Open.
    /// </summary>
    double _start = double.NegativeInfinity,
        _end = double.NegativeInfinity;

    public bool IsOpen => Clock.RealTime < _end;

    /// <param name="seconds">In real time, until it begins to close.</param>
    public void Open(float seconds)
    {
        _start = Clock.RealTime;
        _end = _start + seconds;
    }

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        float grown = Math.Clamp((float)(Clock.RealTime - _start) / GrowSeconds, 0, 1),
            closed = Math.Clamp((float)(Clock.RealTime - _end) / CloseSeconds, 0, 1);
        float open = Ease.OutCubic.At(grown) * (1 - closed),
            seen = open * alpha;
        if (seen <= 0)
            return;
        Vector2 middle = area.Middle,
            breath = new(NightWidth * (0.6f + 0.4f * open), NightHeight);
        into.Light(place, middle + new Vector2(0, 50), breath, night.WithAlpha(0.85f * seen), additive: false);
        float half = area.Size.X / 2 * open;
        into.Light(place, middle, new(half * 2.3f, 60), torch.WithAlpha(0.5f * seen), additive: true);
        Vector2 line = new(half, 2),
            ground = line + new Vector2(4);
        // The dark ground reaches 4 beyond the line on each side, and goes first so that the line
        // lies on top.
        into.Fill(place, middle - ground, middle + ground, night.WithAlpha(seen));
        into.Fill(place, middle - line, middle + line, torch.WithAlpha(seen));
        foreach (float at in (ReadOnlySpan<float>)[-half, 0, half])
        {
            float size = at == 0 ? MiddleDiamond : EndDiamond;
            Diamond(into, place, middle + new Vector2(at, 0), size + 10, night.WithAlpha(seen));
            Diamond(into, place, middle + new Vector2(at, 0), size, (at == 0 ? flame : torch).WithAlpha(seen));
        }
    }

    /// <summary>
    /// The two directions are at right angles, each turned by 45 degrees, which stands the square
    /// on its corner.
    /// </summary>
    static void Diamond(SpriteList into, in Matrix3x2 place, Vector2 middle, float size, Color color) =>
        into.Plain(place, middle, new(size / 2, size / 2), new(size / 2, -size / 2), color);
}
