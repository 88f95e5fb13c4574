using OutGame.Auth;

/// <summary>Which account a player wants for the login that he shows.</summary>
public enum WantedAccount
{
    /// <summary>The player's own account, which is to get this login.</summary>
    HisOwn,

    /// <summary>An account with a saved game, for which the player leaves his own.</summary>
    Old,

    /// <summary>The account that this device remembers.</summary>
    Remembered,

    /// <summary>An account that was to be deleted.</summary>
    Doomed,

    /// <summary>The account of this login, with or without a saved game.</summary>
    Another,

    /// <summary>The account of this login, or a new one if it has none.</summary>
    Any,
}

public static class WantedAccounts
{
    /// <param name="uid">Which one it is, if that is known before; who plays now, if he wants an old one.</param>
    public static Task<AuthResult> Ask(
        this IAuthService service,
        WantedAccount wanted,
        AuthProviderType provider,
        string? uid
    ) =>
        wanted switch
        {
            WantedAccount.HisOwn => service.LinkAsync(provider),
            WantedAccount.Old => service.SignInWithExistingCredentialAsync(provider, true, uid, null),
            WantedAccount.Remembered => service.ReauthenticateKnownAccountAsync(provider, uid),
            WantedAccount.Doomed => service.SignInWithExistingCredentialAsync(provider, false, null, uid),
            WantedAccount.Another => service.SignInWithExistingCredentialAsync(provider, false, uid, null),
            _ => service.SignInAsync(provider, null),
        };
}
