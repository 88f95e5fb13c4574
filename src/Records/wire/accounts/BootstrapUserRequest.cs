/// <summary>What is known of a player who has just signed in.</summary>
public sealed class BootstrapUserRequest
{
    public string email = "";
    public string displayName = "";
    public string attributionChannel = "";
    public string attributionCampaign = "";
    public string rewardTimeZoneCandidate = "";
}
