/// <summary>Claims the rewards for a number of stars.</summary>
public sealed class CampaignClaimStarRewardsRequest
{
    public string idempotencyKey = "";
    public List<string> rewardIds = [];
}

public sealed class CampaignClaimStarRewardsResponse
{
    public bool ok;
    public string error = "";
    public CampaignProgressData? campaignProgress;
    public List<string>? claimedRewardIds;
    public string rewardItemId = "";
    public int rewardAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int newStarGemBalance = -1;
    public int totalNormalStars;
    public string etag = "";
    public bool idempotent;
}
