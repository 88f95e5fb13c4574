/*
 * Compares each new durability of the object's GridFeature with the last one it saw, and answers
 * only a drop that leaves something standing.
 */
using System.Numerics;
using Engine;

/// <summary>Shakes a thing and lets chips fly with each blow that it survives.</summary>
public sealed class ChipsWhenHit : Component
{
    const float Swings = 3;

    public required SceneObject sprite;
    public required Template chips;

    /// <summary>How long it shakes, and how far in cells.</summary>
    public float seconds = 0.2f,
        cells = 0.05f;

    Vector2 _rest;
    int _durability;

    GridFeature Feature => field ??= Object.Need<GridFeature>();

    protected override void Created() => _rest = sprite.LocalPosition;

    protected override void Enabled()
    {
        // Read anew each time, so that a change while this was off doesn't pass for a blow.
        _durability = (int)Feature.CurrentDurability;
        Feature.OnDurabilityChanged += Bear;
    }

    protected override void Disabled()
    {
        Feature.OnDurabilityChanged -= Bear;
        Game.Tweens.Kill(sprite);
        // A killed shake stops in mid-swing, so the sprite is put back by hand.
        sprite.LocalPosition = _rest;
    }

    void Bear(int durability, int most)
    {
        // From 3 to 2 it shakes; from 2 to 3 or from 1 to 0 it doesn't.
        bool isHurt = durability < _durability && durability > 0;
        _durability = durability;
        if (!isHurt)
            return;
        Pool.Get(chips, Object.Position);
        Game.Tweens.Kill(sprite);
        // The swing shrinks with 1 - part, so it ends at rest.
        Game.Tweens.Run(sprite, seconds, part =>
                sprite.LocalPosition = _rest + new Vector2(MathF.Sin(part * Swings * MathF.Tau) * cells * (1 - part), 0)
            )
            .With(Ease.Linear);
    }
}
