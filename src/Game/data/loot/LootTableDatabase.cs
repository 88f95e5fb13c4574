/// <summary>The loot tables. The first mapping of an identifier counts, also when it has no table.</summary>
public sealed class LootTableDatabase
{
    readonly Dictionary<LootTableID, LootTable?> _tables = [];

    public LootTableDatabase(IEnumerable<LootTableMapping> lootTables)
    {
        foreach (LootTableMapping mapping in lootTables)
            _tables.TryAdd(mapping.id, mapping.table);
    }

    public LootTable? GetLootTable(LootTableID id) => _tables.GetValueOrDefault(id);
}
