/// <summary>What came into a bag since the player last looked. Forgotten when the game is closed.</summary>
public sealed class NewMarks
{
    readonly HashSet<string> _ids = [];
    bool _hasSome;

    /// <summary>There is something new, or nothing any more.</summary>
    public event Action? Changed;

    /// <summary>Something is new, with or without a name.</summary>
    public bool HasAny => _hasSome || _ids.Count > 0;

    public List<string> Ids => [.. _ids];

    public void Mark() => Mark(null, orUnnamed: true);

    /// <param name="orUnnamed">Something is new also when none of it has a name.</param>
    public void Mark(IEnumerable<string>? ids, bool orUnnamed = false)
    {
        bool hadAny = HasAny;
        _hasSome |= orUnnamed;
        foreach (string id in ids ?? [])
            if (!string.IsNullOrEmpty(id))
                _ids.Add(id);
        if (HasAny != hadAny)
            Changed?.Invoke();
    }

    public void Clear()
    {
        if (!HasAny)
            return;
        _hasSome = false;
        _ids.Clear();
        Changed?.Invoke();
    }
}
