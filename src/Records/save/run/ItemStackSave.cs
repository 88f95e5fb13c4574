/// <summary>Some of one item, carried in the run.</summary>
public sealed class ItemStackSave
{
    public int itemId;
    public int quantity;
    public string? instanceId;
    public List<AffixSave> affixes = [];
}
