/// <summary>Items that were found.</summary>
public sealed class InventoryGrantRequest
{
    public List<InventoryEntry> grants = [];
    public string reason = "";
    public string idempotencyKey = "";
}
