/// <summary>The hero has fallen.</summary>
public sealed class RunRecordDeathV3Request
{
    public string runId = "";
    public string idempotencyKey = "";
    public bool claimReward;
    public int stageIndex;
    public int clearedFloors;
    /// <summary>
    /// 1 leaves the reward as it is; the default 0 of an int would not.
    /// </summary>
    public int rewardMultiplier = 1;
}

public sealed class RunRecordDeathV3Response
{
    public bool ok;
    public string error = "";
    public int deathCount;
    public string etag = "";
    /// <summary>
    /// Tells of the counted death, while rewardIdempotent tells of the star seeds claimed with it.
    /// </summary>
    public bool idempotent;
    public bool rewardClaimed;
    public int grantedStarSeed;
    public int starSeedBalanceAfter;
    public bool rewardIdempotent;
}
