using System.Numerics;
using Engine;

/// <summary>Shows what to press, and how: it taps a place, or carries something from one place to another.</summary>
public sealed class TappingHand : Component
{
    const float TapSeconds = 1.2f,
        DownSeconds = 0.25f,
        DepthUnits = 14,
        CarrySeconds = 1.1f,
        RestSeconds = 0.5f;

    double _startedAt;

    /// <param name="place">Counted from the middle of the canvas, like all places here.</param>
    public void TapAt(Vector2 place)
    {
        float at = (float)((Clock.RealTime - _startedAt) % TapSeconds),
            down = Math.Min(1, at / DownSeconds) * Math.Min(1, (TapSeconds - at) / DownSeconds);
        Put(place - new Vector2(0, DepthUnits * down));
    }

    public void Carry(Vector2 from, Vector2 to)
    {
        float at = (float)((Clock.RealTime - _startedAt) % (CarrySeconds + 2 * RestSeconds)),
            part = Math.Clamp((at - RestSeconds) / CarrySeconds, 0, 1);
        Put(Vector2.Lerp(from, to, Ease.Soft.At(part)));
    }

    protected override void Enabled() => _startedAt = Clock.RealTime;

    void Put(Vector2 place) => Object.Need<Box>().at = new(new(0.5f, 0.5f), place);
}
