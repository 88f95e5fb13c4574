/*
 * Lights up a pad from two remembered moments, a press and a hit, which Update compares with the
 * clock.
 */
using Engine;

/// <summary>One of the four pads over a song.</summary>
public sealed class RhythmPad : Component
{
    const double FlashSeconds = 0.24, PressSeconds = 0.1;

    public required Image held, rim;
    public required Text sign;
    public string letter = "";

    /// <summary>
    /// Infinitely long ago, so nothing glows before the first press.
    /// </summary>
    double _pressedAt = double.NegativeInfinity, _hitAt = double.NegativeInfinity;
    Color _color;

    public void Press() => _pressedAt = Clock.RealTime;
    public void Hit(Color color) => (_hitAt, _color) = (Clock.RealTime, color);

    protected override void Created() => sign.Value = letter;

    protected override void Update()
    {
        held.tint = Color.White.WithAlpha(Left(_pressedAt, PressSeconds) > 0 ? 0.85f : 0);
        rim.tint = _color.WithAlpha(_color.A * Left(_hitAt, FlashSeconds));
    }

    /// <summary>
    /// Falls from 1 to 0 over the given time: 0.06 s into a flash of 0.24 s leaves 0.75.
    /// </summary>
    float Left(double since, double seconds) => 1 - (float)Math.Clamp((Clock.RealTime - since) / seconds, 0, 1);
}
