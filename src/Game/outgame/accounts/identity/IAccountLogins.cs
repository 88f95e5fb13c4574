namespace OutGame.Auth;

/// <summary>Logins of the player's own, which somebody else checks. Whoever offers them adds itself to the game; without it everybody is a guest.</summary>
public interface IAccountLogins
{
    /// <summary>Opens the page on which he signs in, and answers with the account of that login. Who plays until then stays signed in unless all that is wished is true.</summary>
    /// <exception cref="AuthCanceledException">He has closed the page.</exception>
    /// <exception cref="AuthCommitTimeoutException">It took too long, and goes on.</exception>
    /// <exception cref="AuthExistingAccountPreflightException">It is another account than the one wished, or could not be looked at.</exception>
    Task<AuthResult> SignInAsync(AuthProviderType provider, LoginWish wish);

    /// <summary>From then on that login leads to the account of whoever plays. It keeps its id.</summary>
    /// <inheritdoc cref="SignInAsync"/>
    Task<AuthResult> LinkAsync(AuthProviderType provider, IdentityUser player);

    /// <summary>Asks which logins that account has by now.</summary>
    Task RefreshAsync(IdentityUser player);
}

/// <summary>Which account it has to be. Null stands for any.</summary>
/// <param name="KnownUid">The one that this device remembers.</param>
/// <param name="SourceUid">Who plays now, and must be untouched until the other one is known to hold a game.</param>
/// <param name="DeletionRecoveryUid">The one that was to be deleted.</param>
public readonly record struct LoginWish(string? KnownUid = null, string? SourceUid = null, string? DeletionRecoveryUid = null);
