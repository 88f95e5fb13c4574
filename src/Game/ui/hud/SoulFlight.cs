using System.Numerics;
using Engine;

/// <summary>
/// The soul of a killed enemy. It rises, and flies into the karma gauge in a curve. It is only an effect: the karma is
/// counted elsewhere.
/// </summary>
public sealed class SoulFlight : Component
{
    const float PulseSeconds = 0.3f,
        Pulse = 1.4f;

    public float riseSeconds = 0.4f,
        flySeconds = 0.55f;

    /// <summary>In cells: how high it rises, and how far aside it swings out on its way.</summary>
    public float height = 1,
        swing = 1.6f;

    Box? _goal;
    Vector2 _from;
    double _start;

    public void FlyTo(Box goal)
    {
        _goal = goal;
        _from = Object.Position;
        _start = Clock.Time;
    }

    protected override void Update()
    {
        if (_goal is not { IsActive: true } goal)
        {
            Pool.Return(Object);
            return;
        }
        Camera camera = Game.Drawing.Camera!; // Where enemies die, there is a camera.
        float age = (float)(Clock.Time - _start),
            way = Math.Clamp((age - riseSeconds) / flySeconds, 0, 1);
        Vector2 above = _from + new Vector2(0, height * Ease.OutCubic.At(Math.Clamp(age / riseSeconds, 0, 1)));
        Vector2 end = camera.ToWorld(goal.AreaOnCanvas.Middle),
            aside = Vector2.Lerp(above, end, 0.3f) + new Vector2(above.X < end.X ? -swing : swing, swing / 2);
        way = Ease.InQuad.At(way);
        Object.Position = Vector2.Lerp(Vector2.Lerp(above, aside, way), Vector2.Lerp(aside, end, way), way);
        if (way < 1)
            return;
        // The gauge may still be pulsing because of an earlier soul.
        Game.Tweens.Kill(goal.Object);
        goal.Object.LocalScale = new(Pulse);
        goal.Object.ScaleTo(Vector2.One, PulseSeconds).With(Ease.OutCubic);
        Pool.Return(Object);
    }

    protected override void Disabled() => _goal = null;
}
