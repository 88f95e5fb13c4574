namespace OutGame.Auth;

/// <summary>Signs players in and out. Whoever fails to says so by the kind of exception.</summary>
public interface IAuthService
{
    /// <param name="debugId">Who a developer wants to be; null for everybody else.</param>
    /// <exception cref="AuthCommitPendingException">An earlier one is still on its way.</exception>
    /// <exception cref="AuthCommitTimeoutException">It took too long, and goes on.</exception>
    Task<AuthResult> SignInAsync(AuthProviderType providerType, string? debugId);

    /// <summary>
    /// The same account as ever, for which this device has lost the proof. Only for accounts with a login.
    /// </summary>
    /// <exception cref="AuthExistingAccountPreflightException">
    /// It was another one, or nobody knows which it should be.
    /// </exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> ReauthenticateKnownAccountAsync(AuthProviderType providerType, string? expectedUid);

    /// <summary>
    /// Brings back whom the device remembers. Null when his login is lost; nobody else is made in his place.
    /// </summary>
    Task<AuthResult?> TryRestoreSessionAsync(AuthResult? cachedAuth);

    void SignOut();

    /// <summary>Null when nobody is signed in on this device.</summary>
    Task<AuthResult?> TryRestoreCurrentFirebaseUserAsync();

    /// <summary>For somebody who is signed in already.</summary>
    Task<AuthResult?> BuildRestoredSessionResultAsync(IdentityUser? user);

    /// <summary>Null when there is none in time.</summary>
    Task<string?> TryGetCurrentIdTokenAsync(double timeoutSeconds);

    /// <summary>Fetches the proof before it is needed; false when none came.</summary>
    Task<bool> WarmUpCurrentIdTokenAsync(bool forceRefresh, double timeoutSeconds, string diagTag);

    /// <summary>Gives whoever plays a login of his own. One that he has already needs no page.</summary>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> LinkAsync(AuthProviderType target);

    /// <summary>Another account, by its login.</summary>
    /// <param name="requireRestorableDataPreflight">
    /// It must hold a game, and who plays now stays untouched until that is known.
    /// </param>
    /// <param name="expectedSourceUid">Who plays now.</param>
    /// <param name="deletionRecoveryTargetUid">The account that was to be deleted; null otherwise.</param>
    /// <exception cref="AuthExistingAccountPreflightException">Somebody else plays by now.</exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> SignInWithExistingCredentialAsync(
        AuthProviderType target,
        bool requireRestorableDataPreflight,
        string? expectedSourceUid,
        string? deletionRecoveryTargetUid
    );

    /// <summary>How the account signs in, asked anew. Without an answer it is told as it is known.</summary>
    Task<AuthProviderType> RefreshLinkedProvidersAsync();
}
