using System.Numerics;
using Engine;

/// <summary>Lets a thing fall, faster and faster, from another place to its own.</summary>
public sealed class FallsIn : Component
{
    public required Vector2 from;
    public required float seconds;

    Vector2 _place;
    double _begin;

    protected override void Enabled()
    {
        _place = Object.LocalPosition;
        _begin = Clock.Time;
        Object.LocalPosition = _place + from;
    }

    protected override void Disabled() => Object.LocalPosition = _place;

    protected override void Update()
    {
        float part = Math.Min(1, (float)(Clock.Time - _begin) / seconds);
        Object.LocalPosition = _place + from * (1 - part * part);
    }
}
