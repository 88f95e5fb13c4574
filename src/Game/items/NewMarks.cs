using Engine;

/// <summary>Remembers what came into a bag since the player last looked, until the game is closed.</summary>
/// <param name="door">The door of the camp that gets a dot.</param>
public sealed class NewMarks(CampPinTarget? door = null)
{
    readonly HashSet<string> _ids = [];
    bool _hasUnnamed;

    /// <summary>Whether something is new, with or without a name.</summary>
    public bool HasAny => _hasUnnamed || _ids.Count > 0;

    public List<string> Ids => [.. _ids];

    public void Mark() => Mark(null, alsoUnnamed: true);

    /// <param name="alsoUnnamed">Whether something is new even if no names are given.</param>
    public void Mark(IEnumerable<string>? ids, bool alsoUnnamed = false)
    {
        _hasUnnamed |= alsoUnnamed;
        foreach (string id in ids ?? [])
            if (!string.IsNullOrEmpty(id))
                _ids.Add(id);
        Tell();
    }

    public void Clear()
    {
        _hasUnnamed = false;
        _ids.Clear();
        Tell();
    }

    void Tell()
    {
        if (door is not null)
            Game.Own<CampDots>().Set($"{door}", HasAny);
    }
}
