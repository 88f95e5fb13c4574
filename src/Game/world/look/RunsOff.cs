using System.Numerics;
using Engine;

/// <summary>
/// A small creature that sits there until the hero comes near. Then it runs away from him, out of sight.
/// </summary>
public sealed class RunsOff : Component
{
    /// <summary>In cells: how near he may come, and how far it is seen to run.</summary>
    const float Near = 1.8f,
        Way = 3.5f;

    const float Seconds = 0.7f;

    float _way;
    double _begin;

    Sprite Body => field ??= Object.NeedInChildren<Sprite>();

    protected override void Update()
    {
        if (_way != 0)
            Run();
        else if (
            GameManager.Instance.ActivePlayer is { } hero
            && Vector2.Distance(hero.Object.Position, Object.Position) < Near
        )
        {
            _way = hero.Object.Position.X > Object.Position.X ? -Way : Way;
            _begin = Clock.Time;
            // It is drawn looking to the left.
            Body.mirror = _way > 0;
        }
    }

    void Run()
    {
        float part = Math.Min(1, (float)(Clock.Time - _begin) / Seconds);
        Body.Object.LocalPosition = Body.Object.LocalPosition with { X = _way * part };
        Body.tint = Body.tint.WithAlpha(1 - part * part);
        if (part == 1)
            IsOn = false;
    }
}
