namespace OutGame.Auth;

/// <summary>A sign-in. All who know it share one object, so a new token reaches them all.</summary>
public sealed class AuthResult
{
    public AuthProviderType Provider { get; set; }
    public IdentityUser? FirebaseUser { get; set; }

    /// <summary>Empty when none came in time.</summary>
    public string FirebaseIdToken { get; set; } = "";

    public string FirebaseRefreshToken { get; set; } = "";
    public string? LegacyPlayerId { get; set; }
    public string? DebugId { get; set; }

    /// <summary>The login provider's own id of the player.</summary>
    public string? ProviderUserId { get; set; }

    public string? Email { get; set; }

    /// <summary>This very sign-in has made the account.</summary>
    public bool IsFirebaseUserNew { get; set; }

    /// <summary>The account that the device remembers. Only a result that was read from the disk has it.</summary>
    public string? FirebaseUid { get; set; }
}
