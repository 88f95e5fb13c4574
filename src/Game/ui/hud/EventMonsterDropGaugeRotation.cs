/// <summary>Which of several events is shown now. Each has its time, and a new one interrupts nobody.</summary>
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
        int place = -1;
        for (int i = 0; i < keys.Count && place < 0; i++)
            if (keys[i] == _current)
                place = i;
        if (place >= 0 && keys.Count > 1 && now < _nextSwitch)
            return place;
        place = place < 0 || keys.Count == 1 ? 0 : (place + 1) % keys.Count;
        (_current, _nextSwitch) = (keys[place], now + Math.Max(1, intervalSeconds));
        return place;
    }

    public void Reset() => (_current, _nextSwitch) = (null, 0);
}
