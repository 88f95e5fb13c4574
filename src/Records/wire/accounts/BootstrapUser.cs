/// <summary>What is known of a player who has just signed in.</summary>
public sealed class BootstrapUserRequest
{
    public string email = "";
    public string displayName = "";
    public string attributionChannel = "";
    public string attributionCampaign = "";
    public string rewardTimeZoneCandidate = "";
}

/// <summary>The account, made if it was not there.</summary>
public sealed class BootstrapUserResponse
{
    public string uid = "";
    public bool created;
    public BootstrapUserProfile profile = new();
}

/// <summary>Who the server thinks the player is.</summary>
public sealed class BootstrapUserProfile
{
    public string uid = "";
    public string provider = "";
    public bool isAnonymous;
    public string email = "";
    public string displayName = "";
    public BootstrapUserOps ops = new();
}
