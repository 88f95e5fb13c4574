/// <summary>A provider that no longer signs in to an account.</summary>
public sealed class AuthUnlinkProviderRequest
{
    public string unlinkedProvider = "";
    public string targetUid = "";
}
