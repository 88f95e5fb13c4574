using System.Numerics;

namespace Engine;

/// <summary>Hovers a little up and down, also while the game is paused.</summary>
public sealed class Floating : Component
{
    public float height = 8,
        seconds = 2;

    Box Box => field ??= Object.Need<Box>();

    protected override void LateUpdate() =>
        Box.Shift = new Vector2(0, height * MathF.Sin((float)(Clock.RealTime / seconds % 1) * MathF.Tau));
}
