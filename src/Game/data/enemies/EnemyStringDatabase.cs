/// <summary>
/// The names of enemies. Nothing here reads them, since each enemy's record has its own. Unlike in other catalogs the
/// last entry counts.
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
