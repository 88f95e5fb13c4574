namespace OutGame.Auth;

/// <summary>Logins of the player's own. Without them everybody is a guest.</summary>
public interface IAccountLogins
{
    /// <summary>
    /// Opens the page on which he signs in, and answers with the account of that login. Who plays until then stays
    /// signed in unless all that is wished is true.
    /// </summary>
    /// <exception cref="AuthCanceledException">He has closed the page.</exception>
    /// <exception cref="AuthNativeCallbackTimeoutException">He has not come back from it.</exception>
    /// <exception cref="AuthCommitPendingException">Another page is open.</exception>
    /// <exception cref="AuthCommitTimeoutException">It took too long, and goes on.</exception>
    /// <exception cref="AuthExistingAccountNoDataException">That login has no game.</exception>
    /// <exception cref="AuthExistingAccountPreflightException">
    /// It is another account than the one wished, or could not be looked at.
    /// </exception>
    Task<IdentityUser> SignInAsync(AuthProviderType provider, LoginWish wish);

    /// <summary>From then on that login leads to the account of whoever plays. It keeps its id.</summary>
    /// <param name="diagnostic">Notes how it goes, if somebody wants to know.</param>
    /// <exception cref="LinkConflictException">It leads to another account already.</exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<IdentityUser> LinkAsync(AuthProviderType provider, IdentityUser player, AuthAttemptDiagnostics? diagnostic);

    /// <summary>Asks which logins that account has by now, and which it could have.</summary>
    Task RefreshAsync(IdentityUser player);

    /// <summary>Whether the server takes such logins, as it was last asked.</summary>
    bool IsOffered(AuthProviderType provider);
}

/// <summary>Which account it has to be. Null stands for any.</summary>
/// <param name="KnownUid">The one that this device remembers.</param>
/// <param name="SourceUid">Who plays now, and must be untouched until the other one is known to hold a game.</param>
/// <param name="DeletionRecoveryUid">The one that was to be deleted.</param>
/// <param name="MustExist">Nobody new is made for a login without an account.</param>
public readonly record struct LoginWish(
    string? KnownUid = null,
    string? SourceUid = null,
    string? DeletionRecoveryUid = null,
    bool MustExist = false
)
{
    /// <summary>No other account will do. Null for any.</summary>
    public string? ExactUid => KnownUid ?? DeletionRecoveryUid;
}
