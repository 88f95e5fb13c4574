using System.Numerics;

namespace Engine;

/// <summary>A torch, a spell or the hero's own sight: light that falls off towards its edge.</summary>
public sealed class RoomLight : Component
{
    public Color color = Color.White;
    public float strength = 1;

    /// <summary>In cells.</summary>
    public float radius = 3;

    /// <summary>How much a flame trembles, from 0 to 1.</summary>
    public float flicker;

    /// <summary>A soft shine over the wall behind a flame.</summary>
    public float glow;

    float _phase;

    protected override void Enabled()
    {
        // Two torches side by side must not tremble together.
        _phase = Object.Position.X * 1.7f + Object.Position.Y * 2.3f;
        Game.Drawing.Add(this);
    }

    protected override void Disabled() => Game.Drawing.Remove(this);

    /// <summary>How much light a point gets from it, from 0 to 1.</summary>
    public float At(Vector2 point)
    {
        float far = Vector2.Distance(point, Object.Position) / radius;
        return far < 1 ? strength * (1 - far) * (1 - far) : 0;
    }

    internal void Draw(SpriteList into, in View view)
    {
        float time = (float)(Object.UsesRealTime ? Game.Clock.RealTime : Game.Clock.Time),
            tremble =
                1
                - flicker
                    * (0.5f + 0.3f * MathF.Sin(time * 9 + _phase) + 0.2f * MathF.Sin(time * 23 + _phase * 3))
                    * 0.3f;
        Add(into, view, radius * (1 - (1 - tremble) * 0.5f), strength * tremble, 0);
    }

    internal void DrawGlow(SpriteList into, in View view)
    {
        if (glow > 0)
            Add(into, view, radius * 0.5f, glow, byte.MaxValue);
    }

    void Add(SpriteList into, in View view, float cells, float amount, byte additive)
    {
        Vector2 middle = view.ToList(Object.Position);
        float size = 2 * cells * view.UnitsPerCell;
        into.Add(
            SpriteRecord.Upright(middle.X, middle.Y, size, size) with
            {
                Right = 1,
                Bottom = 1,
                Kind = SpriteKind.Light,
                Tint = color.WithAlpha(amount).Packed,
                Additive = additive,
            }
        );
    }
}
