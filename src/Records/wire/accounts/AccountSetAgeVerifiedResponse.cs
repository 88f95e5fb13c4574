/// <summary>What is recorded of it.</summary>
public sealed class AccountSetAgeVerifiedResponse
{
    public string uid = "";
    public bool ageVerified;
    public string ageGateVersion = "";
}
