using System.Numerics;
using Engine;

/// <summary>Lets a pressed arrow move a little in the direction in which it points.</summary>
public sealed class EventModeArrowPressTween : Component
{
    const float Way = 8,
        AwaySeconds = 0.065f,
        BackSeconds = 0.18f;

    /// <summary>-1 for an arrow that points to the left.</summary>
    public float direction = 1;

    Tween? _tween;

    protected override void Created() => Object.Need<Button>().Authored += Play;

    protected override void Disabled() => Stop();

    void Play()
    {
        Box box = Object.Need<Box>();
        Stop();
        _tween = Game
            .Tweens.Sequence(box)
            .Append(To(direction * Way, AwaySeconds).With(Ease.OutQuad))
            .Append(To(0, BackSeconds).With(Ease.OutBack))
            .InRealTime();

        Tween To(float x, float seconds) =>
            Game.Tweens.ValueTo(box, () => box.Shift.X, value => box.Shift = new(value, 0), x, seconds);
    }

    void Stop()
    {
        _tween?.Kill();
        Object.Need<Box>().Shift = Vector2.Zero;
    }
}
