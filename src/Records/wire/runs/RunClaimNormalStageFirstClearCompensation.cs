/// <summary>What an account gets for stages that it cleared before first clears were rewarded.</summary>
public sealed class RunClaimNormalStageFirstClearCompensationRequest
{
    public string appVersion = "";
}

public sealed class RunClaimNormalStageFirstClearCompensationResponse
{
    public bool ok;
    public bool enabled;
    public string status = "";
    public int compensationVersion;
    public int eligibleStageCount;
    public int compensationItemCount;

    /// <summary>Bit i stands for stage i.</summary>
    public int stageMask;
    public List<int>? stageIndices;
    public string mailId = "";
    public List<string>? addedMailIds;
    public CampaignProgressData? campaignProgress;
}
