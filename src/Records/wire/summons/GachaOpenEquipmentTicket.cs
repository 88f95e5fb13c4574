/// <summary>Trades equipment tickets for equipment.</summary>
public sealed class GachaOpenEquipmentTicketRequest
{
    public string ticketItemType = "";
    public int count;
    public string idempotencyKey = "";
}

public sealed class GachaOpenEquipmentTicketResponse
{
    public bool ok;
    public string error = "";
    public string ticketItemField = "";
    public int remainingTicketCount;
    public List<GachaOpenInventoryResultEntryFb> results = [];

    /// <summary>All that the account has; null when the answer doesn't say.</summary>
    public List<EquipmentEntryFb>? equipment;
    public bool idempotent;
}
