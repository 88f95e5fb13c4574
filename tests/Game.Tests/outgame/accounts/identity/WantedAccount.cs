using OutGame.Auth;

/// <summary>Which account a player wants for the login that he shows.</summary>
public enum WantedAccount
{
    /// <summary>The login is to be a new one.</summary>
    HisOwn,

    /// <summary>For which he leaves his own. It must hold a game.</summary>
    Old,

    /// <summary>The one that this device knows.</summary>
    Remembered,

    /// <summary>The one that was to be deleted.</summary>
    Doomed,

    /// <summary>Whatever it holds.</summary>
    Another,

    /// <summary>A new one if there is none.</summary>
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
