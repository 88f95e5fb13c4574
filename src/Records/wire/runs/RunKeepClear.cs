/// <summary>
/// A victory that its player has seen and built on, before the server heard of it. By then it knew the same run as
/// lost.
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
