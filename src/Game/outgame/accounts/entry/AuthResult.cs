namespace OutGame.Auth;

/// <summary>How somebody has signed in. Whoever holds it holds the same one, so a new proof reaches all.</summary>
public sealed class AuthResult
{
    public AuthProviderType Provider { get; set; }
    public IdentityUser? FirebaseUser { get; set; }

    /// <summary>Empty when none came in time.</summary>
    public string FirebaseIdToken { get; set; } = "";

    public string FirebaseRefreshToken { get; set; } = "";
    public string? LegacyPlayerId { get; set; }
    public string? DebugId { get; set; }

    /// <summary>By which his login's own provider knows him.</summary>
    public string? ProviderUserId { get; set; }

    public string? Email { get; set; }

    /// <summary>This very sign-in has made the account.</summary>
    public bool IsFirebaseUserNew { get; set; }

    /// <summary>Whom the device remembers. Only a result that was read back from there has it.</summary>
    public string? FirebaseUid { get; set; }
}
