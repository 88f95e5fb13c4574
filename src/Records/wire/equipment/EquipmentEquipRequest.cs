/// <summary>Puts a piece of equipment on.</summary>
public sealed class EquipmentEquipRequest
{
    public string instanceId = "";
    public string slot = "";
    public string idempotencyKey = "";
}
