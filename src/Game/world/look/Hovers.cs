using System.Numerics;
using Engine;

/// <summary>Lets a thing float up and down, each at its own pace, so that no two of them move in step.</summary>
public sealed class Hovers : Component
{
    const float SlowestSeconds = 1.9f,
        FastestSeconds = 1.3f;

    /// <summary>Cells from the middle to the highest and to the lowest point.</summary>
    public required float height;

    Vector2 _place;
    float _pace,
        _begin;

    protected override void Enabled()
    {
        IChance chance = Game.Of<IChance>();
        _place = Object.LocalPosition;
        _pace = MathF.Tau / chance.Between(FastestSeconds, SlowestSeconds);
        _begin = chance.Between(0, MathF.Tau);
    }

    protected override void Disabled() => Object.LocalPosition = _place;

    protected override void Update() =>
        Object.LocalPosition = _place + new Vector2(0, height * MathF.Sin(_begin + (float)Clock.Time * _pace));
}
