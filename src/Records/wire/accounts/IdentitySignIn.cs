/// <summary>A player shows the key to his account, or to the one that he would like to have.</summary>
public sealed class IdentitySignInRequest
{
    /// <summary>Random, and known only to this player's device.</summary>
    public string secret = "";

    /// <summary>The account that it opens. A guest's own key tells that by itself.</summary>
    public string uid = "";
}

/// <summary>Who the player is, and his proof for the next requests.</summary>
public sealed class IdentitySignInResponse
{
    public string uid = "";
    public string idToken = "";
    public int expiresInSeconds;
}
