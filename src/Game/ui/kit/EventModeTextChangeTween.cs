using System.Numerics;
using Engine;

/// <summary>
/// Lets a changed value slide into its place: from the left when it has grown, and otherwise from the right.
/// </summary>
public sealed class EventModeTextChangeTween : Component
{
    const float Way = 12,
        SlideSeconds = 0.16f,
        FadeSeconds = 0.12f;

    Tween? _slide,
        _fade;
    Group? _group;

    /// <param name="direction">1 for a larger value, -1 for a smaller one, 0 for the same.</param>
    public static void Play(Text text, int direction)
    {
        if (!text.IsActive || direction == 0)
            return;
        (text.Object.Get<EventModeTextChangeTween>() ?? text.Object.Add(new EventModeTextChangeTween())).Reveal(
            direction
        );
    }

    protected override void Disabled() => Stop();

    void Reveal(int direction)
    {
        Box box = Object.Need<Box>();
        Stop();
        Group group = _group ??= Object.Get<Group>() ?? Object.Add(new Group());
        box.Shift = new(-Math.Sign(direction) * Way, 0);
        group.alpha = 0;
        _slide = Game
            .Tweens.ValueTo(box, () => box.Shift.X, x => box.Shift = new(x, 0), 0, SlideSeconds)
            .With(Ease.OutCubic)
            .InRealTime();
        _fade = Game
            .Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 1, FadeSeconds)
            .InRealTime();
    }

    void Stop()
    {
        _slide?.Kill();
        _fade?.Kill();
        Object.Need<Box>().Shift = Vector2.Zero;
        if (_group is not null)
            _group.alpha = 1;
    }
}
