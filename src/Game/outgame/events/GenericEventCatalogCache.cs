using Engine;

namespace OutGame.Backend;

/// <summary>
/// Caches the server's current events, for one account on one day. When an event's time is over, it ends here too,
/// without another answer.
/// </summary>
/// <param name="contextKey">Identifies the account, and everything else that the list depends on.</param>
/// <param name="utcNow">The server's time, in milliseconds since 1970.</param>
public sealed class GenericEventCatalogCache(Func<string> contextKey, Func<long> utcNow)
{
    ReadCache<Snapshot> _cache = new(TimeSpan.MaxValue);
    Snapshot? _snapshot;
    string? _context,
        _day;

    /// <summary>Gives the caller a copy of its own.</summary>
    public async Task<GenericEventResponse> GetAsync(
        Func<Task<GenericEventResponse>> fetch,
        bool forceRefresh,
        CancellationToken ct
    )
    {
        ct.ThrowIfCancellationRequested();
        EnsureContext();
        ReadCache<Snapshot> cache = _cache;
        string? context = _context;
        Snapshot snapshot = await cache.GetAsync(async () => new Snapshot(await fetch()), forceRefresh, ct);
        ct.ThrowIfCancellationRequested();
        if (cache != _cache || context != contextKey())
            throw new OperationCanceledException("The list of events was meant for another account.");
        if (!snapshot.Response.ok)
        {
            // The next call asks the server again.
            cache.Invalidate();
            throw new InvalidOperationException("The server has refused the list of events.");
        }
        if (snapshot != _snapshot)
            Accept(snapshot);

        GenericEventResponse copy = Game.Own<WireJson>().Copy(snapshot.Response);
        copy.serverNowUtcMs = utcNow();
        foreach (
            GenericEventStatus over in copy.events.Where(one =>
                one.endsAtUtcMs >= 1 && one.endsAtUtcMs <= copy.serverNowUtcMs
            )
        )
            over.active = over.loginClaimable = over.participationClaimable = false;
        return copy;
    }

    /// <summary>Takes over the new state of one event, which the server tells after each change.</summary>
    public void ApplyStatus(GenericEventResponse response)
    {
        EnsureContext();
        if (response.status is not { eventId.Length: > 0 } status)
            return;
        if (_snapshot is null)
        {
            _cache.Invalidate();
            return;
        }
        WireJson json = Game.Own<WireJson>();
        GenericEventResponse changed = json.Copy(_snapshot.Response);
        int place = changed.events.FindIndex(one => one.eventId == status.eventId);
        if (place < 0)
        {
            Invalidate();
            return;
        }
        changed.events[place] = json.Copy(status);
        var snapshot = new Snapshot(changed);
        Accept(snapshot);
        _cache.Update(snapshot);
    }

    /// <summary>The next call asks the server. A call that is waiting already gets a newer answer, too.</summary>
    public void Invalidate()
    {
        _cache.Invalidate();
        _snapshot = null;
    }

    void Accept(Snapshot snapshot)
    {
        _snapshot = snapshot;
        _day = DailyResetPolicy.DayKeyAt(utcNow(), 0);
    }

    void EnsureContext()
    {
        string context = contextKey();
        if (context != _context)
        {
            // A new cache, so that calls for the account before don't get the events of this one.
            _context = context;
            _cache = new(TimeSpan.MaxValue);
            _snapshot = null;
        }
        long now = utcNow();
        string day = DailyResetPolicy.DayKeyAt(now, 0);
        if (day != _day)
        {
            _day = day;
            Invalidate();
        }
        if (_snapshot?.Response.events.Exists(one => HasMinigameReset(one, now)) == true)
            Invalidate();
    }

    /// <summary>A new round of the mini-game's rewards has begun since the last answer.</summary>
    static bool HasMinigameReset(GenericEventStatus one, long now) =>
        one is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 }
        && one.minigameResetsAtUtcMs <= now
        && (one.endsAtUtcMs < 1 || now < one.endsAtUtcMs);

    sealed record Snapshot(GenericEventResponse Response);
}
