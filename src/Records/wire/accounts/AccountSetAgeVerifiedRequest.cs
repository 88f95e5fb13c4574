/// <summary>The player's answer at the age gate.</summary>
public sealed class AccountSetAgeVerifiedRequest
{
    public bool ageVerified;
    public string ageGateVersion = "";
}
