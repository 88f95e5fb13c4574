using System.Numerics;
using Engine;

/// <summary>Shakes and loses chips with each blow that it bears.</summary>
public sealed class ChipsWhenHit : Component
{
    const float Swings = 3;

    public required SceneObject sprite;
    public required Template chips;

    /// <summary>How long it shakes, and how far in cells.</summary>
    public float seconds = 0.2f,
        cells = 0.05f;

    GridFeature? _feature;
    Vector2 _rest;
    int _durability;

    protected override void Created() => _rest = sprite.LocalPosition;

    protected override void Enabled()
    {
        _feature = Object.Get<GridFeature>();
        if (_feature is not null)
            _feature.OnDurabilityChanged += Bear;
    }

    protected override void Disabled()
    {
        if (_feature is not null)
            _feature.OnDurabilityChanged -= Bear;
        sprite.LocalPosition = _rest;
    }

    void Bear(int durability, int most)
    {
        bool isHurt = durability < _durability && durability > 0;
        _durability = durability;
        if (!isHurt)
            return;
        Pool.Get(chips, Object.Position);
        Game.Tweens.Kill(sprite);
        Game.Tweens.Run(sprite, seconds, part =>
                sprite.LocalPosition = _rest + new Vector2(MathF.Sin(part * Swings * MathF.Tau) * cells * (1 - part), 0)
            )
            .With(Ease.Linear);
    }
}
