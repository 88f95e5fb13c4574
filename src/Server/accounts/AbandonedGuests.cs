namespace Server;

/// <summary>
/// Forgets guests who came to the gate and never went in. Their key stays valid: whoever comes back after all begins as
/// on his first day.
/// </summary>
sealed class AbandonedGuests(IAccountStore store, Road road)
{
    const long Patience = 30 * GameDays.DayMs;

    readonly WireJson _json = new();

    public async Task Forget(CancellationToken ct = default)
    {
        long settled = await SettledTime.Look(road);
        await foreach ((string account, string text) in store.ListAll(nameof(AccountProfile), ct))
            if (IsOld(_json.Read<AccountProfile>(text), settled))
                await road.Change(account, account => ForgetUnlessKnown(account, settled));
    }

    static bool ForgetUnlessKnown(Account account, long settled)
    {
        // A guest who has made a login wants to come back.
        bool isAbandoned =
            IsOld(account.Get<AccountProfile>(), settled)
            && account.Get<OwnLogins>().IsGuest
            && Footprints.Of(account).Count == 0;
        if (isAbandoned)
            account.Entries.Clear();
        return isAbandoned;
    }

    /// <summary>Accounts that are marked in any way are never forgotten: a ban must outlive a month.</summary>
    static bool IsOld(AccountProfile? profile, long settled) =>
        profile is { createdAt: > 0, isDeveloper: false, standing.status: AccountStatusValues.Normal }
        && profile.createdAt + Patience < settled;
}
