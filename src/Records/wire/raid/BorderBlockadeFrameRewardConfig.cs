/// <summary>What the best of a raid season get.</summary>
public sealed class BorderBlockadeFrameRewardConfigRequest
{
    public string eventId = "";
    public string appVersion = "";
}

public sealed class BorderBlockadeFrameRewardConfigResponse
{
    public bool ok;
    /// <summary>
    /// Separate from ok: a request can succeed although no rewards are set up, so look at both
    /// before reading the tiers.
    /// </summary>
    public bool configured;
    public string eventId = "";
    public string contentSeasonId = "";
    public int rewardPolicyVersion;
    public List<BorderBlockadeFrameRewardTier> tiers = [];
}

public sealed class BorderBlockadeFrameRewardTier
{
    public string tier = "";
    /// <summary>
    /// Frames are listed by id alone, apart from the items, which need a type and a count as well.
    /// </summary>
    public List<string> frameIds = [];
    public List<BorderBlockadeFrameRewardItem> items = [];
}

public sealed class BorderBlockadeFrameRewardItem
{
    public string type = "";
    public string id = "";
    public int count;
}
