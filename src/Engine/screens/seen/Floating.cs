using System.Numerics;

namespace Engine;

/// <summary>Hovers a little up and down, also while play waits.</summary>
public sealed class Floating : Component
{
    public float height = 8,
        seconds = 2;

    Box? _box;

    protected override void Created() => _box = Object.Get<Box>();

    protected override void LateUpdate()
    {
        if (_box is not null)
            _box.Shift = new Vector2(0, height * MathF.Sin((float)(Clock.RealTime / seconds % 1) * MathF.Tau));
    }
}
