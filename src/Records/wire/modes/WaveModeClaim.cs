/// <summary>Claims the reward for a level of waves.</summary>
public sealed class WaveModeClaimRequest
{
    public string claimId = "";
    public string chapterId = "";
    public int challengeLevel;
    public bool markCleared;
}

public sealed class WaveModeClaimResponse : WaveModeProgressResponse
{
    public string claimId = "";
    public bool idempotent;
    public List<RoutedRewardEntryDto>? grantedRewards;
}
