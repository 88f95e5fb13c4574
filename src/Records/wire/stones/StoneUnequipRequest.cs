/// <summary>Takes a stone out of its slot.</summary>
public sealed class StoneUnequipRequest
{
    public string instanceId = "";
    public string idempotencyKey = "";
}
