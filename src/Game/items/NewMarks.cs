/// <summary>What came into a bag since the player last looked. Forgotten when the game is closed.</summary>
public sealed class NewMarks
{
    readonly HashSet<string> _ids = [];
    bool _hasSome;

    /// <summary>Something is new, with or without a name.</summary>
    public bool HasAny => _hasSome || _ids.Count > 0;

    public List<string> Ids => [.. _ids];

    public void Mark() => _hasSome = true;

    /// <param name="orUnnamed">Something is new also when none of it has a name.</param>
    public void Mark(IEnumerable<string>? ids, bool orUnnamed = false)
    {
        _hasSome |= orUnnamed;
        foreach (string id in ids ?? [])
            if (!string.IsNullOrEmpty(id)) _ids.Add(id);
    }

    public void Clear()
    {
        _hasSome = false;
        _ids.Clear();
    }
}
