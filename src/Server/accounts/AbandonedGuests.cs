namespace Server;

/// <summary>
/// Deletes guest accounts that were made but never played. Their keys stay valid: a guest who returns later simply
/// starts over.
/// </summary>
sealed class AbandonedGuests(IAccountStore store, Road road)
{
    const long Patience = 30 * GameDays.DayMs;

    readonly WireJson _json = new();

    public async Task Forget(CancellationToken ct)
    {
        long settled = await SettledTime.Look(road);
        await foreach ((string account, string text) in store.ListAll(nameof(AccountProfile), ct))
            if (IsOld(_json.Read<AccountProfile>(text), settled))
                await road.Change(account, account => ForgetUnlessKnown(account, settled));
    }

    static bool ForgetUnlessKnown(Account account, long settled)
    {
        // A player who has added a login wants to keep the account.
        bool isAbandoned =
            IsOld(account.Get<AccountProfile>(), settled)
            && account.Get<OwnLogins>().IsGuest
            && Footprints.Of(account).Count == 0;
        if (isAbandoned)
            account.Entries.Clear();
        return isAbandoned;
    }

    /// <summary>
    /// An account with a ban or any other mark is never deleted here, or a ban would be gone after a month.
    /// </summary>
    static bool IsOld(AccountProfile? profile, long settled) =>
        profile is { createdAt: > 0, isDeveloper: false, standing.status: AccountStatusValues.Normal }
        && profile.createdAt + Patience < settled;
}
