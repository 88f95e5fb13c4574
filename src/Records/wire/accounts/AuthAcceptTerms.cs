/// <summary>What the player has agreed to.</summary>
public sealed class AuthAcceptTermsRequest
{
    public string acceptedTermsVersion = "";
    public string acceptedPrivacyVersion = "";
    public bool marketingAccepted;
    public string marketingAcceptedVersion = "";
}

/// <summary>What the server keeps of the consent.</summary>
public sealed class AuthAcceptTermsResponse
{
    public string uid = "";
    public string acceptedTermsVersion = "";
    public string acceptedPrivacyVersion = "";
    public bool marketingAccepted;
}
