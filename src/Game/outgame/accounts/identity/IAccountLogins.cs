namespace OutGame.Auth;

/// <summary>Lets players sign in with a login. In a game without this, everybody is a guest.</summary>
public interface IAccountLogins
{
    /// <summary>
    /// Opens the page on which the player signs in, and returns the account of that login. If that account isn't the
    /// one asked for, the current one stays signed in.
    /// </summary>
    /// <exception cref="AuthCanceledException">The player has closed the page.</exception>
    /// <exception cref="AuthNativeCallbackTimeoutException">The player has not come back from the page.</exception>
    /// <exception cref="AuthCommitPendingException">Another page is open.</exception>
    /// <exception cref="AuthCommitTimeoutException">The sign-in took too long, and goes on.</exception>
    /// <exception cref="AuthExistingAccountNoDataException">The login has no game.</exception>
    /// <exception cref="AuthExistingAccountPreflightException">
    /// The login opens another account than the one wished, or could not be looked at.
    /// </exception>
    Task<IdentityUser> SignInAsync(AuthProviderType provider, LoginWish wish);

    /// <summary>Links a login to the player's account, which keeps its id.</summary>
    /// <param name="diagnostic">Notes each step; null when nobody reads them.</param>
    /// <exception cref="LinkConflictException">The login already belongs to another account.</exception>
    /// <inheritdoc cref="SignInAsync"/>
    Task<IdentityUser> LinkAsync(AuthProviderType provider, IdentityUser player, AuthAttemptDiagnostics? diagnostic);

    /// <summary>Asks which logins that account has by now, and which it could have.</summary>
    /// <param name="player">Null while nobody is signed in.</param>
    Task RefreshAsync(IdentityUser? player);

    /// <summary>Whether the server takes such logins, as it was last asked.</summary>
    bool IsOffered(AuthProviderType provider);
}

/// <summary>Which account a login has to open. Null stands for any.</summary>
/// <param name="KnownUid">
/// The account that this device remembers, when its player has to sign in again. Then the others aren't set.
/// </param>
/// <param name="SourceUid">
/// The current account, when the player fetches one that he has played before. It stays untouched until that one is
/// known to hold a game.
/// </param>
/// <param name="DeletionRecoveryUid">The account that was to be deleted, when the player wants to keep it.</param>
/// <param name="MustExist">No new account is made for a login without one.</param>
public readonly record struct LoginWish(
    string? KnownUid = null,
    string? SourceUid = null,
    string? DeletionRecoveryUid = null,
    bool MustExist = false
)
{
    /// <summary>The only account that will do; null for any.</summary>
    public string? ExactUid => KnownUid ?? DeletionRecoveryUid;
}
