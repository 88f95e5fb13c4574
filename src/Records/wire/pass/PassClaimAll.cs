/// <summary>Takes all rewards of a pass that are due.</summary>
public sealed class PassClaimAllRequest
{
    public string passId = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class PassClaimAllResponse
{
    public bool ok;
    public string passId = "";
    /// <summary>
    /// Pairs of level and track, so a level whose free and premium sides are both taken needs two
    /// entries.
    /// </summary>
    public List<PassClaimedLevelDto> claimedLevels = [];
    /// <summary>
    /// Not split by level; an entry doesn't tell which one gave it.
    /// </summary>
    public List<PassGrantedRewardDto> rewards = [];
    public bool idempotent;
}

public sealed class PassClaimedLevelDto
{
    public int level;
    public string track = "";
}
