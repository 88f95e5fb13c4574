/// <summary>Puts a stone into a slot.</summary>
public sealed class StoneEquipRequest
{
    public string instanceId = "";
    public int slotIndex;
    public string idempotencyKey = "";
}
