/// <summary>Takes a piece of equipment off.</summary>
public sealed class EquipmentUnequipRequest
{
    public string instanceId = "";
    public string idempotencyKey = "";
}
