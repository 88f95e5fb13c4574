namespace OutGame.Auth;

/// <summary>A sign-in. Everybody who keeps it shares this one object, so a new token reaches all of them.</summary>
public sealed class AuthResult
{
    public AuthProviderType Provider { get; set; }
    public IdentityUser? FirebaseUser { get; set; }

    /// <summary>Empty when no token came in time.</summary>
    public string FirebaseIdToken { get; set; } = "";

    public string FirebaseRefreshToken { get; set; } = "";
    public string? LegacyPlayerId { get; set; }
    public string? DebugId { get; set; }

    /// <summary>The login provider's own id of the player.</summary>
    public string? ProviderUserId { get; set; }

    public string? Email { get; set; }

    /// <summary>This very sign-in has made the account.</summary>
    public bool IsFirebaseUserNew { get; set; }

    /// <summary>
    /// The id of a remembered account. Only set when it was read from the disk, where there is no
    /// <see cref="FirebaseUser"/>.
    /// </summary>
    public string? FirebaseUid { get; set; }
}
