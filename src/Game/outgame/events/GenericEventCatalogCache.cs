using Engine;

namespace OutGame.Backend;

/// <summary>
/// Keeps the server's current events. When an event's time is over, it ends here too, without another answer.
/// </summary>
/// <param name="contextKey">Identifies the account, and everything else that the list depends on.</param>
/// <param name="utcNow">The server's time, in milliseconds since 1970.</param>
public sealed class GenericEventCatalogCache(Func<string> contextKey, Func<long> utcNow)
{
    readonly ReadCache<GenericEventResponse> _lists = new(TimeSpan.MaxValue, static list => list.ok);

    /// <summary>Gives the caller a copy of its own.</summary>
    public async Task<GenericEventResponse> GetAsync(
        Func<Task<GenericEventResponse>> fetch,
        bool forceRefresh,
        CancellationToken ct
    )
    {
        string context = contextKey();
        GenericEventResponse list = await _lists.GetAsync(context, fetch, forceRefresh || IsOld(context), ct);
        if (context != contextKey())
            throw new OperationCanceledException("The list of events was meant for another account.");
        if (!list.ok)
            throw new InvalidOperationException("The server has refused the list of events.");

        GenericEventResponse copy = Game.Own<WireJson>().Copy(list);
        copy.serverNowUtcMs = utcNow();
        foreach (GenericEventStatus over in copy.events.Where(one => one.HasEnded(copy.serverNowUtcMs)))
            over.End();
        return copy;
    }

    /// <summary>Takes over the new state of one event, which the server tells after each change.</summary>
    public void ApplyStatus(GenericEventResponse response)
    {
        if (response.status is not { eventId.Length: > 0 } status)
            return;
        string context = contextKey();
        WireJson json = Game.Own<WireJson>();
        GenericEventResponse? list = _lists.Fresh(context) is { } known && !IsOld(context) ? json.Copy(known) : null;
        int place = list?.events.FindIndex(one => one.eventId == status.eventId) ?? -1;
        if (list is null || place < 0)
        {
            Invalidate();
            return;
        }
        list.events[place] = json.Copy(status);
        _lists.Update(list, context);
    }

    /// <summary>The next call asks the server. A call that is waiting already gets a newer answer, too.</summary>
    public void Invalidate() => _lists.Invalidate();

    /// <summary>A new round of a mini-game's rewards has begun since the last answer.</summary>
    bool IsOld(string context)
    {
        long now = utcNow();
        return _lists
                .Fresh(context)
                ?.events.Exists(one =>
                    one is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 }
                    && one.minigameResetsAtUtcMs <= now
                    && !one.HasEnded(now)
                ) == true;
    }
}
