/// <summary>Reports a cleared stage and claims its reward.</summary>
public sealed class RunConfirmClearRequest
{
    public string runId = "";
    public int clearedStageIndex;
    public bool claimReward;
    /// <summary>
    /// Starts at 1, so a caller that sets nothing asks for the plain reward.
    /// </summary>
    public int rewardMultiplier = 1;
    public string appVersion = "";
}

public sealed class RunConfirmClearResponse
{
    public bool ok;
    public string error = "";
    public string serverRunId = "";
    public int clearedStageIndex;

    /// <summary>The lowest number when the answer doesn't say.</summary>
    public int highestNormalStageCleared = int.MinValue;
    public string etag = "";
    /// <summary>
    /// Speaks of the clear itself; rewardIdempotent speaks of the reward, so the two have to be
    /// read apart.
    /// </summary>
    public bool idempotent;
    public bool rewardClaimed;
    public int grantedStarSeed;
    public int starSeedBalanceAfter;
    public bool rewardIdempotent;
    /// <summary>
    /// Null when the answer has no list. These are plain amounts by item type, whereas the first
    /// clear's rewards come as equipment entries in a list of their own.
    /// </summary>
    public List<RunClearRewardEntryDto>? grantedClearRewards;
    public bool firstClearRewardEligible;
    public bool firstClearRewardGranted;
    /// <summary>
    /// -1 rather than 0, because 0 could be taken for the index of a stage.
    /// </summary>
    public int firstClearRewardStageIndex = -1;
    public bool firstClearRewardMultiplierApplied;
    public string firstClearRewardDelivery = "";
    public List<EquipmentEntryFb>? grantedFirstClearRewards;

    /// <summary>When null, the device keeps what it knows.</summary>
    public EquipmentStateResponse? equipmentState;

    /// <inheritdoc cref="equipmentState"/>
    public CampaignProgressData? campaignProgress;
}

public sealed class RunClearRewardEntryDto
{
    public string itemType = "";
    public int amount;
}
