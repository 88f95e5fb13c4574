namespace Server;

/// <summary>What the game asks about the logins of whoever plays.</summary>
static class LoginQuestions
{
    /// <summary>The login itself is linked by then. This tells the game how the account signs in from now on.</summary>
    [Function("authLinkProvider")]
    static AuthLinkProviderResponse Linked(Account account, AuthLinkProviderRequest asked)
    {
        OwnLogins own = account.Get<OwnLogins>();
        return own.Find(asked.linkedProvider) is null
            ? throw new RefusedException("ERR_NOT_LINKED", "This account has no such login.")
            : new() { uid = account.Id, provider = own.Provider };
    }

    /// <summary>
    /// A login opens one account, and stays with it. Its owner can go there, and nothing can be resolved for him.
    /// </summary>
    [Function("authResolveLinkConflict")]
    static AuthResolveLinkConflictResponse Conflict(Account account, AuthResolveLinkConflictRequest asked) => new();

    /// <summary>The player plays here from now on. Which account he has left is his own business.</summary>
    [Function("authSwapToExistingUid", IsOpenToAll = true)]
    static AuthSwapToExistingUidResponse Come(Account account, AuthSwapToExistingUidRequest asked) =>
        new() { ok = asked.toUid == account.Id, uid = account.Id };

    /// <summary>Somebody may leave another account for this one, so he sees first whether a game waits there.</summary>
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
