using Engine;

namespace Server;

/// <summary>Forgets guests who came to the gate and never went in. Their key stays valid: whoever comes back after all begins as on his first day.</summary>
sealed class AbandonedGuests : IAsyncDisposable
{
    const int Together = 500;

    static readonly TimeSpan _patience = TimeSpan.FromDays(30), _first = TimeSpan.FromMinutes(10), _rest = TimeSpan.FromDays(1);

    readonly IStore _store;
    readonly Road _road;
    readonly ServerSettings _settings;
    readonly WireJson _json = new();
    readonly CancellationTokenSource _ends = new();
    readonly Task _work;

    public AbandonedGuests(IStore store, Road road, ServerSettings settings)
    {
        (_store, _road, _settings) = (store, road, settings);
        // Not on the thread of whoever starts it: a game ends before its server does.
        _work = Task.Run(Work);
    }

    public async ValueTask DisposeAsync()
    {
        _ends.Cancel();
        await _work.ConfigureAwait(false);
        _ends.Dispose();
    }

    /// <summary>Once a day, and not while somebody waits for the first answer.</summary>
    async Task Work()
    {
        try
        {
            for (TimeSpan wait = _first; ; wait = _rest)
            {
                await Task.Delay(wait, _ends.Token);
                try { await Forget(); }
                catch (Exception problem) when (problem is not OperationCanceledException) { _settings.Warn("[server] abandoned guests could not be forgotten", problem); }
            }
        }
        catch (OperationCanceledException) { }
    }

    public async Task Forget()
    {
        for (string last = ""; ;)
        {
            IReadOnlyList<(string Account, string Text)> some = await _store.List(nameof(AccountProfile), last, Together);
            foreach ((string account, string text) in some)
            {
                _ends.Token.ThrowIfCancellationRequested();
                if (IsOld(_json.Read<AccountProfile>(text))) await _road.Change(account, ForgetUnlessKnown);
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
        profile is { createdAt: > 0, isDeveloper: false, standing.status: AccountStatusValues.Normal } && DateTimeOffset.FromUnixTimeMilliseconds(profile.createdAt) + _patience < _settings.Clock.GetUtcNow();
}
