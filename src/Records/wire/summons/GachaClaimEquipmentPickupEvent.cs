/// <summary>Takes the piece that enough draws have earned.</summary>
public sealed class GachaClaimEquipmentPickupEventRequest
{
    public int itemId;
    public string idempotencyKey = "";
}

public sealed class GachaClaimEquipmentPickupEventResponse
{
    public bool ok;
    public string error = "";
    public int grantedItemId;
    public string grantedInstanceId = "";
    public int equipmentPickupEventCount;
    public int equipmentPickupEventTarget;

    /// <summary>All that the account has; null when the answer doesn't say.</summary>
    public List<EquipmentEntryFb>? equipment;
    public bool idempotent;
}
