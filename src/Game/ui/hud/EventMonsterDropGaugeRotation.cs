/// <summary>
/// Lets several events take turns on one gauge. A new event waits until the shown one has had its time.
/// </summary>
public sealed class EventMonsterDropGaugeRotation
{
    string? _current;
    double _nextSwitch;

    /// <returns>The place in the list, or -1 when it is empty.</returns>
    public int Select(IReadOnlyList<string> keys, double now, float intervalSeconds)
    {
        if (keys.Count == 0)
        {
            Reset();
            return -1;
        }
        int shown = 0;
        while (shown < keys.Count && keys[shown] != _current)
            shown++;
        bool isStillThere = shown < keys.Count;
        // While an event is alone its time starts anew at each call, so all of it is left when a second one comes.
        if (isStillThere && keys.Count > 1 && now < _nextSwitch)
            return shown;
        int next = isStillThere ? (shown + 1) % keys.Count : 0;
        _current = keys[next];
        _nextSwitch = now + Math.Max(1, intervalSeconds);
        return next;
    }

    public void Reset() => (_current, _nextSwitch) = (null, 0);
}
