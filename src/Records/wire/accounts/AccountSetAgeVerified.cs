/// <summary>The player's answer at the age gate.</summary>
public sealed class AccountSetAgeVerifiedRequest
{
    public bool ageVerified;
    public string ageGateVersion = "";
}

/// <summary>What the server keeps of the player's age.</summary>
public sealed class AccountSetAgeVerifiedResponse
{
    public string uid = "";
    public bool ageVerified;
    public string ageGateVersion = "";
}
