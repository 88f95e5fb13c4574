/// <summary>A guest shows the key to his account, or to the one that he would like to have.</summary>
public sealed class IdentitySignInRequest
{
    /// <summary>Chance alone, and known to nobody but this player's device.</summary>
    public string secret = "";
}
