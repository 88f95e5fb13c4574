/// <summary>A piece of equipment that goes.</summary>
public sealed class EquipmentDeleteRequest
{
    public string instanceId = "";
    public string idempotencyKey = "";
}
