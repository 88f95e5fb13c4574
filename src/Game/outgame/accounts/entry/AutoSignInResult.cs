namespace OutGame.Auth;

/// <summary>How an attempt to sign in has ended.</summary>
public enum AutoSignInResult
{
    Success,

    /// <summary>The player wants to choose himself this time (<see cref="SignInMarks.SkipOnce"/>).</summary>
    Skipped,

    /// <summary>Never happens in this game, since nothing has to begin before a sign-in.</summary>
    BlockedByInitialization,
    Failed,

    /// <summary>The server could not be asked.</summary>
    RetryableFailure,

    /// <summary>Only the player can prove who he is.</summary>
    ManualReauthRequired,

    /// <summary>Nobody has played here. The player comes in at once, and his account is made meanwhile.</summary>
    DeferredGuestEntry,
}
