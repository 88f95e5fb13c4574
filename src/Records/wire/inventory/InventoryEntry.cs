/// <summary>How many the account has of an item.</summary>
public sealed class InventoryEntry
{
    public string itemId = "";
    public int count;
}
