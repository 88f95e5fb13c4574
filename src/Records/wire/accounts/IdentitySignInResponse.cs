/// <summary>Who the guest is, and his proof for the next requests.</summary>
public sealed class IdentitySignInResponse
{
    public string uid = "";
    public string idToken = "";
    public int expiresInSeconds;
}
