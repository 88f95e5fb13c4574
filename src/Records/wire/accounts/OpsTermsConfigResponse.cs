/// <summary>The terms that are in force, and where they can be read.</summary>
public sealed class OpsTermsConfigResponse
{
    public string currentTermsVersion = "";
    public string currentPrivacyVersion = "";
    public string currentMarketingVersion = "";
    public string serviceTermsUrl = "";
    public string privacyPolicyUrl = "";
}
