using System.Numerics;
using Engine;

/// <summary>The movements of a blessing on its slot. The slot itself stays where it is.</summary>
public sealed class TileMoves : Component
{
    public const float RefusalSeconds = 0.3f,
        RefusalDegrees = 9;

    const float DropSeconds = 0.12f,
        DropFrom = 1.2f,
        HopSeconds = 0.15f,
        HopHeight = 40,
        BeckonSeconds = 0.7f,
        BeckonHeight = 46;

    Canvas? _front;

    Box Tile => field ??= Object.Need<Box>();

    /// <summary>The blessing was laid here just now.</summary>
    public void Drop()
    {
        Rest();
        Object.LocalScale = new(DropFrom);
        Object.ScaleTo(1, DropSeconds).With(Ease.OutBack);
    }

    /// <summary>The blessing hops here from another place.</summary>
    /// <param name="way">The way back to that place, on the canvas.</param>
    public void Hop(Vector2 way)
    {
        Rest();
        SceneObject slot = Object.Parent!; // A tile always lies on one.
        Matrix3x2.Invert(slot.ToWorld, out Matrix3x2 toSlot);
        Vector2 start = Vector2.TransformNormal(way, toSlot);
        // The tile is drawn in front, or other slots would cover it on its way.
        (_front ??= Object.Add(new Canvas { order = slot.NeedInParents<Canvas>().order })).IsOn = true;
        Tile.Shift = start;
        Game.Tweens.Run(Object, HopSeconds, part =>
                Tile.Shift = start * (1 - part) + new Vector2(0, HopHeight * 4 * part * (1 - part))
            )
            .With(Ease.OutQuad)
            .OnCompleted(Rest);
    }

    /// <summary>The blessing rises a little and sinks back, as if it wanted to be carried away.</summary>
    public void Beckon()
    {
        Rest();
        Game.Tweens.Run(Object, BeckonSeconds, part => Tile.Shift = new(0, BeckonHeight * MathF.Sin(part * MathF.PI)))
            .With(Ease.OutQuad)
            .OnCompleted(Rest);
    }

    /// <summary>The blessing can't go where it was wanted.</summary>
    public void Refuse()
    {
        Rest();
        this.Shake(RefusalDegrees, RefusalSeconds);
    }

    protected override void Disabled() => Rest();

    void Rest()
    {
        Game.Tweens.Kill(Object);
        Game.Tweens.Kill(this);
        Tile.Shift = Vector2.Zero;
        Object.LocalScale = Vector2.One;
        Object.LocalAngle = 0;
        _front?.IsOn = false;
    }
}
