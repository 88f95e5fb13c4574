/// <summary>Which options stay when a stone is rerolled.</summary>
public sealed class StoneSetOptionLocksRequest
{
    public string instanceId = "";
    public List<bool> optionLocks = [];
    public string idempotencyKey = "";
}
