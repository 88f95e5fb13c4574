/// <summary>A provider that was just linked at the identity service.</summary>
public sealed class AuthLinkProviderRequest
{
    public string linkedProvider = "";
}
