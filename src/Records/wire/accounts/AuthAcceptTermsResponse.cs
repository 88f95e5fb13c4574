/// <summary>What is recorded of it.</summary>
public sealed class AuthAcceptTermsResponse
{
    public string uid = "";
    public string acceptedTermsVersion = "";
    public string acceptedPrivacyVersion = "";
    public bool marketingAccepted;
}
