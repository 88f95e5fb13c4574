using System.Numerics;
using Engine;

/// <summary>Lets a thing grow to its own size, fast at first.</summary>
public sealed class Grows : Component
{
    /// <summary>The size at the beginning, as a part of the full one.</summary>
    public float from = 0.2f;
    public required float seconds;

    Vector2 _size;
    double _begin;

    protected override void Enabled()
    {
        _size = Object.LocalScale;
        _begin = Clock.Time;
        Object.LocalScale = _size * from;
    }

    protected override void Disabled() => Object.LocalScale = _size;

    protected override void Update()
    {
        float left = 1 - Math.Min(1, (float)(Clock.Time - _begin) / seconds);
        Object.LocalScale = _size * (1 - (1 - from) * left * left);
    }
}
