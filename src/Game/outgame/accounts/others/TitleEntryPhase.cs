namespace OutGame.Boot;

/// <summary>
/// How far the title has come with finding out who plays. This is for others who build on the game: its own title goes
/// by the <see cref="Auth.AutoSignInResult"/>.
/// </summary>
public enum TitleEntryPhase
{
    WaitingForInitialization,
    WaitingForTerms,
    TermsPending,
    WaitingForAutoSignIn,
    InitializationBlocked,
    AuthFailed,

    /// <summary>The sign-in may still work: the next try goes on with the same one.</summary>
    AuthRecoveryPending,

    /// <summary>The player is signed in.</summary>
    WaitingForAuthEvents,
    ManualSignInReady,

    /// <summary>Nobody has played here, so a new player needs no account yet.</summary>
    DeferredGuestEntry,

    /// <summary>Only the player can prove who he is.</summary>
    ManualReauthRequired,
}
