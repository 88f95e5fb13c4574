/// <summary>Items that were used.</summary>
public sealed class InventoryConsumeRequest
{
    public List<InventoryEntry> consumes = [];
    public string reason = "";
    public string idempotencyKey = "";
}
