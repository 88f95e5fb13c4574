/// <summary>How the account signs in after the link.</summary>
public sealed class AuthLinkProviderResponse
{
    public string uid = "";
    public string provider = "";
    public bool isAnonymous;
}
