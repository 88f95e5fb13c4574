using Engine;

namespace OutGame.Backend;

/// <summary>
/// The events that the server runs now, for one account on one day. They end by the server's clock, also between two
/// answers.
/// </summary>
/// <param name="contextKey">For whom the list is meant.</param>
/// <param name="utcNow">The server's time, in milliseconds since 1970.</param>
public sealed class GenericEventCatalogCache(Func<string> contextKey, Func<long> utcNow)
{
    ReadCache<Snapshot> _cache = new(TimeSpan.MaxValue);
    Snapshot? _snapshot;
    string? _context,
        _day;

    /// <summary>The caller may change what he gets.</summary>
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
            throw new OperationCanceledException("이벤트 캐시 컨텍스트가 변경되었습니다.");
        if (!snapshot.Response.ok)
        {
            // The next one who asks may be luckier.
            cache.Invalidate();
            throw new InvalidOperationException("이벤트 목록 응답을 확인하세요.");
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

    /// <summary>One of the events has changed, and the server said how.</summary>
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

    /// <summary>Whoever waits for an answer just now gets a newer one.</summary>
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
            // A new one: who still waits in the name of another account gets nothing of this one's.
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
        // Its mini-game gives anew by now.
        if (
            _snapshot?.Response.events.Exists(one =>
                one is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 }
                && one.minigameResetsAtUtcMs <= now
                && (one.endsAtUtcMs < 1 || now < one.endsAtUtcMs)
            ) == true
        )
            Invalidate();
    }

    sealed record Snapshot(GenericEventResponse Response);
}
