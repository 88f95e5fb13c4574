/*
 * Squashes the object's height and stretches it back, then waits a random time; each frame starts
 * from the place and size taken on enabling, which disabling puts back.
 */
using System.Numerics;
using Engine;

/// <summary>Eyes that close for a moment, now and then.</summary>
public sealed class Blinks : Component
{
    const float ClosedSeconds = 0.12f,
        LeastSeconds = 1.6f,
        Narrowest = 0.12f;

    /// <summary>How high the eyes lie above the place of their drawing.</summary>
    public float line;
    public float mostSeconds = 5;

    Vector2 _place,
        _size;
    double _next;

    protected override void Enabled()
    {
        (_place, _size) = (Object.LocalPosition, Object.LocalScale);
        Rest();
    }

    protected override void Disabled() => (Object.LocalPosition, Object.LocalScale) = (_place, _size);

    protected override void Update()
    {
        // Negative while the eyes rest, 0 to 1 during a blink.
        float part = (float)(Clock.RealTime - _next) / ClosedSeconds;
        if (part < 0)
            return;
        // Halfway the sine is 1, leaving 0.12 of the height; a late frame past the end still opens
        // them fully.
        float open = part >= 1 ? 1 : 1 - (1 - Narrowest) * MathF.Sin(part * MathF.PI);
        Object.LocalScale = _size * new Vector2(1, open);
        Object.LocalPosition = _place + new Vector2(0, line * _size.Y * (1 - open));
        if (part >= 1)
            Rest();
    }

    void Rest() => _next = Clock.RealTime + Game.Of<IChance>().Between(LeastSeconds, mostSeconds);
}
