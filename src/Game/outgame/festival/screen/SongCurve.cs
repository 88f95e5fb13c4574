using Engine;

/// <summary>A curve that is soft at both ends, and still before and behind them.</summary>
static class SongCurve
{
    public static float Smooth(double part) => Ease.Soft.At((float)Math.Clamp(part, 0, 1));
}
