/// <summary>Opens boxes of unknown equipment.</summary>
public sealed class GachaOpenUnknownEquipmentRequest
{
    public string unknownItemType = "";
    public int count;
    public string idempotencyKey = "";
}

public sealed class GachaOpenUnknownEquipmentResponse
{
    public bool ok;
    public string error = "";
    public string unknownItemField = "";
    public int remainingUnknownCount;
    public List<GachaOpenInventoryResultEntryFb> results = [];

    /// <summary>All that the account has; null when the answer doesn't say.</summary>
    public List<EquipmentEntryFb>? equipment;
    public bool idempotent;
}
