namespace Engine;

/// <summary>All tweens of a game. They move what is seen; rules never read a value that is being moved.</summary>
public sealed class Tweens(Game game)
{
    readonly List<Tween> _all = [];

    internal Clock Clock => game.Clock;

    /// <summary>
    /// Calls `apply` with the part of the way that is done, from 0 to 1. `begin` is called when the tween really
    /// starts: the moment to read the value from which it starts.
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
        // Whoever hears of it may start tweens, which live on, or give some to a sequence, which takes them off the
        // list.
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
