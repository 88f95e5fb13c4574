namespace Server;

/// <summary>Answers the game's questions about the logins of an account.</summary>
static class LoginQuestions
{
    /// <summary>
    /// Confirms a login that was linked before, and tells which provider the account uses from now on.
    /// </summary>
    [Function("authLinkProvider")]
    static AuthLinkProviderResponse Linked(Account account, AuthLinkProviderRequest asked)
    {
        OwnLogins own = account.Get<OwnLogins>();
        return own.Find(asked.linkedProvider) is null
            ? throw new RefusedException("ERR_NOT_LINKED", "This account has no such login.")
            : new() { uid = account.Id, provider = own.Provider };
    }

    /// <summary>
    /// Grants nothing: a login always stays with its account, and the player can only switch to that one.
    /// </summary>
    [Function("authResolveLinkConflict")]
    static AuthResolveLinkConflictResponse Conflict(Account account, AuthResolveLinkConflictRequest asked) => new();

    /// <summary>
    /// Confirms that the player has switched to this account. The server doesn't need to know which one was left.
    /// </summary>
    [Function("authSwapToExistingUid", IsOpenToAll = true)]
    static AuthSwapToExistingUidResponse Come(Account account, AuthSwapToExistingUidRequest asked) =>
        new() { ok = asked.toUid == account.Id, uid = account.Id };

    /// <summary>Tells whether there is progress in this account, for a player who is about to switch to it.</summary>
    [Function("authGetRestorableAccountSummary", IsOpenToAll = true)]
    static RestorableAccountSummaryResponse Summary(Account account)
    {
        const int SuffixLength = 6;
        List<string> signals = Footprints.Of(account);
        bool hasPlayed = Footprints.HasPlayed(account.Get<Journey>());
        return new()
        {
            ok = true,
            hasLinkedAuth = !account.Get<OwnLogins>().IsGuest,
            hasSaveState = hasPlayed,
            hasRestorableState = hasPlayed,
            hasAnyAuthorityData = signals.Count > 0,
            authoritySignals = signals,
            uidSuffix = account.Id[^SuffixLength..],
        };
    }
}
