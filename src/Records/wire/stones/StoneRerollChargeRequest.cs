/// <summary>Pays for a reroll.</summary>
public sealed class StoneRerollChargeRequest
{
    public string instanceId = "";

    /// <summary>Options that stay make it dearer.</summary>
    public int lockedCount;
    public string idempotencyKey = "";
}
