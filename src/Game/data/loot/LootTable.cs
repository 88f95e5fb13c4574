/// <summary>Things that can drop, each with its weight, and the weight of nothing at all.</summary>
public sealed class LootTable
{
    public float emptyWeight = 100;
    /// <summary>How often the table is rolled; once if this is empty.</summary>
    public List<DropCountEntry> dropCountTable = [];
    public List<LootTableEntry> dropList = [];
}

public sealed class LootTableEntry
{
    public Item? item;
    public float weight = 100;
}

public sealed class DropCountEntry
{
    public int dropCount = 1;
    public int weight = 100;
}
