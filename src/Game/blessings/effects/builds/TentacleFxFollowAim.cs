using System.Numerics;
using Engine;

/// <summary>A tentacle that turns and stretches from the hero towards its target. Its picture points left.</summary>
public sealed class TentacleFxFollowAim : Component
{
    const float TurnSpeedDegPerSec = 720,
        TooNear = 0.1f;

    public required SceneObject arm;

    /// <summary>The length of its picture, in cells.</summary>
    public float length = 3;

    Ref<SceneObject> _target;

    public void Bind(SceneObject target)
    {
        _target = target;
        Aim(float.MaxValue);
    }

    protected override void LateUpdate() => Aim(TurnSpeedDegPerSec * Clock.Delta);

    protected override void Disabled() => _target = default;

    void Aim(float mostDegrees)
    {
        if (_target.Now is not { } target)
            return;
        Vector2 way = target.Position - arm.Position;
        if (way.Length() < TooNear)
            return;
        float turn = MathF.IEEERemainder(Angles.Of(way) + 180 - arm.Angle, 360);
        arm.Angle += Math.Clamp(turn, -mostDegrees, mostDegrees);
        arm.LocalScale = new(way.Length() / length, 1);
    }
}
