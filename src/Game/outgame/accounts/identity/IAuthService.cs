namespace OutGame.Auth;

/// <summary>Signs players in and out. The kind of exception tells why a sign-in has failed.</summary>
public interface IAuthService
{
    /// <param name="debugId">Who a developer wants to be; null for everybody else.</param>
    /// <exception cref="AuthCommitPendingException">An earlier sign-in is still under way.</exception>
    /// <exception cref="AuthCommitTimeoutException">The sign-in took too long, and goes on.</exception>
    Task<AuthResult> SignInAsync(AuthProviderType providerType, string? debugId);

    /// <summary>Signs in again to an account whose key this device has lost. The account must have a login.</summary>
    /// <exception cref="AuthExistingAccountPreflightException">
    /// The login opens another account, or it isn't known which one is expected.
    /// </exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> ReauthenticateKnownAccountAsync(AuthProviderType providerType, string? expectedUid);

    /// <summary>
    /// Brings back the account that the device remembers. Null when its key is lost. No new account is made in its
    /// place.
    /// </summary>
    Task<AuthResult?> TryRestoreSessionAsync(AuthResult? cachedAuth);

    void SignOut();

    /// <summary>Null when nobody is signed in on this device.</summary>
    Task<AuthResult?> TryRestoreCurrentFirebaseUserAsync();

    /// <summary>Makes the result for a user who is signed in already.</summary>
    Task<AuthResult?> BuildRestoredSessionResultAsync(IdentityUser? user);

    /// <summary>Null when no token came in time.</summary>
    Task<string?> TryGetCurrentIdTokenAsync(double timeoutSeconds);

    /// <summary>Fetches the token before it is needed; false when none came.</summary>
    Task<bool> WarmUpCurrentIdTokenAsync(bool forceRefresh, double timeoutSeconds, string diagTag);

    /// <summary>Links a login to the player's account. A login that he has already needs no page.</summary>
    /// <param name="diagnostic">Notes each step; null when nobody reads them.</param>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> LinkAsync(AuthProviderType target, AuthAttemptDiagnostics? diagnostic = null);

    /// <summary>Changes to another account by its login.</summary>
    /// <param name="requireRestorableDataPreflight">
    /// The account must hold a game, and the current one stays untouched until that is known.
    /// </param>
    /// <param name="expectedSourceUid">The account that plays now.</param>
    /// <param name="deletionRecoveryTargetUid">The account that was to be deleted; null otherwise.</param>
    /// <exception cref="AuthExistingAccountPreflightException">Another account plays by now.</exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> SignInWithExistingCredentialAsync(
        AuthProviderType target,
        bool requireRestorableDataPreflight,
        string? expectedSourceUid,
        string? deletionRecoveryTargetUid
    );

    /// <summary>Asks anew how the account signs in. Without an answer, the logins stay as they are known.</summary>
    Task<AuthProviderType> RefreshLinkedProvidersAsync();
}
