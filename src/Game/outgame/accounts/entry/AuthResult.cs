namespace OutGame.Auth;

/// <summary>How somebody has signed in.</summary>
public sealed class AuthResult
{
    public IdentityUser? FirebaseUser { get; set; }
    public string? LegacyPlayerId { get; set; }
}
