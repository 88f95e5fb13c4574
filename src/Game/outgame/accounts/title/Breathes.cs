using System.Numerics;
using Engine;

/// <summary>Grows and shrinks a little, to show that it waits for the player.</summary>
public sealed class Breathes : Component
{
    const float Seconds = 1.6f,
        Depth = 0.05f;

    protected override void Update() =>
        Object.LocalScale = new Vector2(1 + Depth * MathF.Sin((float)(Clock.RealTime / Seconds % 1) * MathF.Tau));
}
