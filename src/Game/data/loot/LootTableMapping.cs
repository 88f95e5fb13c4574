/// <summary>Which table stands behind an identifier. Without a table it still takes the identifier.</summary>
[Folder("loot", Many = true)]
public sealed class LootTableMapping : ContentRecord
{
    public required LootTableID id;
    public LootTable? table;
}
