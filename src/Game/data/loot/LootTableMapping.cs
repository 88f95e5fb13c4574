/// <summary>The table that belongs to an id. Without a table, nothing drops there.</summary>
[Folder("loot", Many = true)]
public sealed class LootTableMapping : ContentRecord
{
    public required LootTableID id;
    public LootTable? table;
}
