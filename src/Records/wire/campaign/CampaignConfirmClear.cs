/// <summary>A stage of the campaign was cleared.</summary>
public sealed class CampaignConfirmClearRequest
{
    public string runId = "";
    public CampaignStageRoute? route;
    public CampaignStageClearMetrics? metrics;
}

/// <summary>What the goals of a stage depend on, as the game has measured it.</summary>
public sealed class CampaignStageClearMetrics
{
    public int playerHitCount;

    /// <summary>-1 when it wasn't measured.</summary>
    public int bossDefeatElapsedMilliseconds = -1;

    /// <summary>Measured through the whole run.</summary>
    public bool metricsComplete;

    public CampaignStageClearMetrics Copy() => (CampaignStageClearMetrics)MemberwiseClone();
}

public sealed class CampaignConfirmClearResponse
{
    public bool ok;
    public string error = "";
    public CampaignStageRoute? route;
    public CampaignProgressData? campaignProgress;
    public int awardedStars;
    public List<string>? newlyUnlockedTrackKeys;
    public string etag = "";
    public bool idempotent;
    public bool serverRewardClaimed;
}
