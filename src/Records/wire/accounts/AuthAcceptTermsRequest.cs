/// <summary>What the player has agreed to.</summary>
public sealed class AuthAcceptTermsRequest
{
    public string acceptedTermsVersion = "";
    public string acceptedPrivacyVersion = "";
    public bool marketingAccepted;
    public string marketingAcceptedVersion = "";
}
