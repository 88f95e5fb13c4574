/// <summary>Several pieces of equipment that were found together.</summary>
public sealed class EquipmentAddBatchRequest
{
    public List<EquipmentAddBatchEntry> entries = [];
    public string idempotencyKey = "";
}

public sealed class EquipmentAddBatchEntry
{
    public int itemId;
    public int currentRarity;
    public int enhancementLevel;
}
