using Engine;

/// <summary>
/// Listeners that hear only about blessings that were handed in after they subscribed. Otherwise somebody who waits for
/// his own blessing would take the end of an earlier one for it.
/// </summary>
sealed class OpeningListeners
{
    readonly List<(Action Listener, int Since)> _all = [];

    public void Add(Action listener, int next) => _all.Add((listener, next));

    public void Remove(Action listener)
    {
        int last = _all.FindLastIndex(one => one.Listener == listener);
        if (last >= 0)
            _all.RemoveAt(last);
    }

    /// <summary>If one listener fails, the others are still called.</summary>
    public void Tell(int opening)
    {
        foreach ((Action listener, int since) in _all.ToArray())
            if (since <= opening)
                try
                {
                    listener();
                }
                catch (Exception problem)
                {
                    Log.Error($"[blessings] {listener.Method.Name} failed after a placement", problem);
                }
    }
}
