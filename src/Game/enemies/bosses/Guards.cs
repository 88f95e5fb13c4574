using Engine;

/// <summary>
/// The enemies who guard a boss. A line connects each of them to him, so that players see whom to defeat first.
/// </summary>
sealed class Guards(Enemy guarded)
{
    readonly List<(Ref<Enemy> Guard, GuardLine Line)> _all = [];

    public int Count => _all.Count;

    public void Add(Enemy guard) => _all.Add((guard, new(guard, guarded)));

    /// <summary>Called in each step. Removes guards who have died.</summary>
    public void Watch()
    {
        for (int i = _all.Count - 1; i >= 0; i--)
        {
            if (_all[i].Guard.Now is { IsActive: true, IsDie: false })
            {
                _all[i].Line.Stretch();
                continue;
            }
            _all[i].Line.Cut();
            _all.RemoveAt(i);
        }
    }

    public void Clear()
    {
        foreach ((_, GuardLine line) in _all)
            line.Cut();
        _all.Clear();
    }
}
