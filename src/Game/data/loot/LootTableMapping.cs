/// <summary>Which table stands behind an identifier. Without a table it still takes the identifier.</summary>
public sealed class LootTableMapping
{
    public required LootTableID id;
    public LootTable? table;
}
