/// <summary>All that the operators' side knows of the account.</summary>
public sealed class OpsMyProfileResponse
{
    public string uid = "";
    /// <summary>
    /// ops has a releaseChannel too, and nothing here keeps the two equal.
    /// </summary>
    public string releaseChannel = "";
    public bool isAnonymous;
    public string provider = "";
    public string email = "";
    public string displayName = "";
    public string termsAcceptedVersion = "";
    public string termsAcceptedTermsVersion = "";
    public string termsAcceptedPrivacyVersion = "";
    public bool termsMarketingAccepted;
    public string registeredCountry = "";
    public bool ageVerified;
    /// <summary>
    /// Starts empty, which matches none of AccountStatusValues, not even Normal, so an unfilled
    /// answer doesn't read as an account in good standing.
    /// </summary>
    public string accountStatus = "";
    public BootstrapUserOps ops = new();
}
