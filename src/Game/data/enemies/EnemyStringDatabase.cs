/// <summary>
/// The names of enemies. Unlike in other catalogs the last entry counts, so a later file can rename one.
/// </summary>
public sealed class EnemyStringDatabase
{
    readonly Dictionary<EnemyType, EnemyInfoEntry> _entries = [];

    public EnemyStringDatabase(IEnumerable<EnemyInfoEntry> entries)
    {
        foreach (EnemyInfoEntry entry in entries)
            if (entry.enemyType != EnemyType.Total)
                _entries[entry.enemyType] = entry;
    }

    public EnemyInfoEntry? GetEntry(EnemyType type) => _entries.GetValueOrDefault(type);
}
