namespace Engine;

/// <summary>
/// The components that are called in each step, in the order in which they were switched on. One that leaves makes a
/// gap, so that a step that is under way skips none of the others.
/// </summary>
sealed class StepList(bool isLate)
{
    const int MostGaps = 64;

    readonly List<Component?> _parts = [];
    int _gaps;

    public int Count => _parts.Count;

    /// <summary>Null for a gap.</summary>
    public Component? this[int place] => _parts[place];

    public void Add(Component part)
    {
        PlaceOf(part) = _parts.Count;
        _parts.Add(part);
    }

    public void Remove(Component part)
    {
        ref int place = ref PlaceOf(part);
        if (place < 0)
            return;
        _parts[place] = null;
        place = -1;
        _gaps++;
    }

    /// <summary>To be called between two steps. Does nothing while there are only few gaps.</summary>
    public void CloseGaps()
    {
        if (_gaps <= MostGaps || _gaps <= _parts.Count / 2)
            return;
        _gaps = 0;
        int place = 0;
        foreach (Component? part in _parts)
            if (part is not null)
                PlaceOf(part) = place++;
        _parts.RemoveAll(static part => part is null);
    }

    ref int PlaceOf(Component part) => ref isLate ? ref part.LateUpdatePlace : ref part.UpdatePlace;
}
