/// <summary>A provider that no longer signs in to an account.</summary>
public sealed class AuthUnlinkProviderRequest
{
    public string unlinkedProvider = "";
    public string targetUid = "";
}

/// <summary>How the account signs in without that provider.</summary>
public sealed class AuthUnlinkProviderResponse
{
    public string uid = "";
    public string provider = "";
    public bool isAnonymous;
    public string unlinkedProvider = "";
    public List<string> remainingProviderIds = [];

    /// <summary>No login is left, so only devices that know the account already can open it.</summary>
    public bool sessionOnly;
}
