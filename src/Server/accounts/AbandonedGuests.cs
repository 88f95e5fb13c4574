using Engine;

namespace Server;

/// <summary>Forgets guests who came to the gate and never went in. Their key stays valid: whoever comes back after all begins as on his first day.</summary>
sealed class AbandonedGuests(IStore store, Road road, ServerSettings settings)
{
    const int Together = 500;

    static readonly TimeSpan _patience = TimeSpan.FromDays(30);

    readonly WireJson _json = new();

    public async Task Forget(CancellationToken ct = default)
    {
        for (string last = ""; ;)
        {
            IReadOnlyList<(string Account, string Text)> some = await store.List(nameof(AccountProfile), last, Together);
            foreach ((string account, string text) in some)
            {
                ct.ThrowIfCancellationRequested();
                if (IsOld(_json.Read<AccountProfile>(text))) await road.Change(account, ForgetUnlessKnown);
            }
            if (some.Count < Together) return;
            last = some[^1].Account;
        }
    }

    bool ForgetUnlessKnown(Account account)
    {
        // Whoever has made a login wants to come back.
        bool isAbandoned = IsOld(account.Get<AccountProfile>()) && account.Get<OwnLogins>().logins.Count == 0 && Footprints.Of(account).Count == 0;
        if (isAbandoned) account.Entries.Clear();
        return isAbandoned;
    }

    /// <summary>Nobody who is marked in any way is forgotten: a ban must outlive a month.</summary>
    bool IsOld(AccountProfile? profile) =>
        profile is { createdAt: > 0, isDeveloper: false, standing.status: AccountStatusValues.Normal } && DateTimeOffset.FromUnixTimeMilliseconds(profile.createdAt) + _patience < settings.Clock.GetUtcNow();
}
