/// <summary>A provider that was just linked at the identity service.</summary>
public sealed class AuthLinkProviderRequest
{
    public string linkedProvider = "";
}

/// <summary>How the account signs in after the link.</summary>
public sealed class AuthLinkProviderResponse
{
    public string uid = "";
    public string provider = "";
    public bool isAnonymous;
}
