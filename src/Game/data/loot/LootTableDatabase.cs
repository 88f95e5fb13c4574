/// <summary>The loot tables. Of two mappings with the same id the first counts, even if it has no table.</summary>
public sealed class LootTableDatabase
{
    readonly Dictionary<LootTableID, LootTable> _tables = [];
    readonly LootTable _nothing = new();

    public LootTableDatabase(IEnumerable<LootTableMapping> lootTables)
    {
        foreach (LootTableMapping mapping in lootTables)
            _tables.TryAdd(mapping.id, mapping.table ?? _nothing);
    }

    /// <summary>An empty table where nothing can drop.</summary>
    public LootTable GetLootTable(LootTableID id) => _tables.GetValueOrDefault(id, _nothing);
}
