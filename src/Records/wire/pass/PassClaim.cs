/// <summary>Takes the reward of a pass level.</summary>
public sealed class PassClaimRequest
{
    public string passId = "";
    public int level;
    /// <summary>
    /// Needed besides the level, because a tier has a free and a premium list of rewards and the
    /// level alone wouldn't tell which one is meant.
    /// </summary>
    public string track = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class PassClaimResponse
{
    public bool ok;
    public string error = "";
    public string passId = "";
    public int level;
    public string track = "";
    public List<PassGrantedRewardDto> rewards = [];
    public bool idempotent;
}
