namespace OutGame.Boot;

/// <summary>How far a <see cref="TitleFlowCoordinator"/> has come with finding out who plays.</summary>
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
