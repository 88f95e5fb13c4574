/// <summary>
/// Reports a victory that the player has seen and built on, though the server took the same run for lost before it
/// could hear of it.
/// </summary>
public sealed class RunKeepClearRequest
{
    public string runId = "";
    public CampaignStageClearMetrics? metrics;
}

public sealed class RunKeepClearResponse
{
    public bool ok;
    public string error = "";
}
