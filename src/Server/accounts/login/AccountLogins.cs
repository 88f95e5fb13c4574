namespace Server;

/// <summary>What the game asks about the logins of whoever plays.</summary>
static class AccountLogins
{
    /// <summary>The login itself is linked by then. This tells the game how the account signs in from now on.</summary>
    [Function("authLinkProvider")]
    static AuthLinkProviderResponse Linked(Account account, AuthLinkProviderRequest asked) =>
        account.Get<OwnLogins>() is var own && own.logins.Exists(login => login.provider == asked.linkedProvider)
            ? new() { uid = account.Id, provider = own.Provider } : throw new RefusedException("ERR_NOT_LINKED", "This account has no such login.");

    /// <summary>Somebody may leave another account for this one, so he sees first whether a game waits there.</summary>
    [Function("authGetRestorableAccountSummary", IsOpenToAll = true)]
    static RestorableAccountSummaryResponse Summary(Account account)
    {
        const int SuffixLength = 6;
        List<string> signals = Footprints.Of(account);
        bool hasPlayed = Footprints.HasPlayed(account.Get<Journey>());
        return new()
        {
            ok = true, hasLinkedAuth = account.Get<OwnLogins>().logins.Count > 0, hasSaveState = hasPlayed, hasRestorableState = hasPlayed, hasAnyAuthorityData = signals.Count > 0,
            authoritySignals = signals, uidSuffix = account.Id[^SuffixLength..],
        };
    }
}
