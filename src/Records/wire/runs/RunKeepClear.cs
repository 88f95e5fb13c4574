/// <summary>A victory that its player has seen and built on, before the server heard of it. By then it knew the same run as lost.</summary>
public sealed class RunKeepClearRequest
{
    public string runId = "";
    public CampaignStageClearMetrics? metrics;
    /// <summary>Of the star seeds, what the defeat didn't bring. Left out when the device has given them itself.</summary>
    public bool claimReward;
}

public sealed class RunKeepClearResponse
{
    public bool ok;
    public string error = "";
}
