using System.Numerics;

namespace Engine;

/// <summary>All tweens of a game. They move what is seen; rules never read a value that is being moved.</summary>
public sealed class Tweens(Game game)
{
    readonly List<Tween> _all = [];

    internal Clock Clock => game.Clock;

    /// <summary>
    /// Calls `apply` with the way covered, from 0 to 1. `begin` runs when it really starts: the moment to look where it
    /// starts from.
    /// </summary>
    public Tween Run(object? target, float seconds, Action<float> apply, Action? begin = null) =>
        new(this, target, seconds, begin, apply);

    public Sequence Sequence(object? target = null) => new(this, target);

    public bool Has(object target)
    {
        foreach (Tween tween in _all)
            if (tween.Moves(target))
                return true;
        return false;
    }

    public void Kill(object target, bool atEnd = false)
    {
        for (int i = 0, count = _all.Count; i < count && i < _all.Count; i++)
            _all[i].KillFor(target, atEnd);
    }

    internal void Add(Tween tween) => _all.Add(tween);

    internal void Remove(Tween tween) => _all.Remove(tween);

    internal void Step()
    {
        // A listener may start tweens or give some to a sequence, so the list is read by index and cleaned at the end.
        for (int i = 0; i < _all.Count; i++)
            _all[i].Step(game.Clock);
        int kept = 0;
        for (int i = 0; i < _all.Count; i++)
            if (!_all[i].HasEnded)
                _all[kept++] = _all[i];
        _all.RemoveRange(kept, _all.Count - kept);
    }
}

public static class TweenExtensions
{
    public static Tween MoveTo(this SceneObject thing, Vector2 localPosition, float seconds)
    {
        Vector2 from = default;
        return thing.Game.Tweens.Run(
            thing,
            seconds,
            part => thing.LocalPosition = Vector2.Lerp(from, localPosition, part),
            () => from = thing.LocalPosition
        );
    }

    public static Tween ScaleTo(this SceneObject thing, Vector2 scale, float seconds)
    {
        Vector2 from = default;
        return thing.Game.Tweens.Run(
            thing,
            seconds,
            part => thing.LocalScale = Vector2.Lerp(from, scale, part),
            () => from = thing.LocalScale
        );
    }

    public static Tween ScaleTo(this SceneObject thing, float scale, float seconds) =>
        thing.ScaleTo(new Vector2(scale), seconds);

    /// <summary>A hop in an arc of the given height.</summary>
    public static Tween JumpTo(this SceneObject thing, Vector2 localPosition, float height, float seconds)
    {
        Vector2 from = default;
        return thing
            .Game.Tweens.Run(
                thing,
                seconds,
                part =>
                    thing.LocalPosition =
                        Vector2.Lerp(from, localPosition, part) + new Vector2(0, 4 * height * part * (1 - part)),
                () => from = thing.LocalPosition
            )
            .With(Ease.Linear);
    }

    /// <summary>A number that the caller gets and sets, such as a volume or an alpha.</summary>
    public static Tween ValueTo(
        this Tweens tweens,
        object? target,
        Func<float> get,
        Action<float> set,
        float to,
        float seconds
    )
    {
        float from = 0;
        return tweens.Run(target, seconds, part => set(float.Lerp(from, to, part)), () => from = get());
    }
}
