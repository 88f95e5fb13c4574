/// <summary>The stories about heroes, by their ids. Of two with the same id the first counts.</summary>
public sealed class HeroDictionaryDatabase
{
    readonly Dictionary<string, HeroDictionaryEntry> _entries = [];

    public HeroDictionaryDatabase(IEnumerable<HeroDictionaryEntry> entries)
    {
        foreach (HeroDictionaryEntry entry in entries)
            if (!string.IsNullOrWhiteSpace(entry.id))
                _entries.TryAdd(entry.id, entry);
    }

    public IReadOnlyCollection<HeroDictionaryEntry> Entries => _entries.Values;

    public HeroDictionaryEntry? GetEntryById(string? id) => id is null ? null : _entries.GetValueOrDefault(id);
}
