using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Keeps the server's current events. When an event's time is over, it ends here too, without another answer.
/// <para/>
/// Whatever the server tells of an event comes here first, so a screen that shows <see cref="Known"/> and listens to
/// <see cref="Changed"/> needs no copy of its own.
/// </summary>
public sealed class GenericEventCatalogCache
{
    readonly Func<string> _contextKey;
    readonly Func<long> _utcNow;
    readonly ReadCache<GenericEventResponse> _lists;

    /// <param name="contextKey">Identifies the account, and everything else that the list depends on.</param>
    /// <param name="utcNow">The server's time, in milliseconds since 1970.</param>
    public GenericEventCatalogCache(Func<string> contextKey, Func<long> utcNow)
    {
        _contextKey = contextKey;
        _utcNow = utcNow;
        _lists = new(TimeSpan.MaxValue, static list => list.ok) { TakeOver = _ => Changed.Tell("events") };
    }

    /// <summary>Some event has come, has gone, or has something else to give.</summary>
    public event Action? Changed;

    public static GenericEventCatalogCache Instance =>
        Game.Own(static () =>
            new GenericEventCatalogCache(static () => CurrentContext, static () => DailyResetPolicy.NowUtcMs)
        );

    /// <summary>All that an answer about events depends on.</summary>
    public static string CurrentContext =>
        $"{AccountScopedCacheCoordinator.CurrentGeneration}|{IdentityService.LiveUid}|"
        + $"{ReleaseChannelContext.Channel}|{Application.Version}";

    /// <summary>What was told last, however old it is. None before the first answer.</summary>
    public IReadOnlyList<GenericEventStatus> Known => _lists.Last(_contextKey())?.events ?? [];

    /// <summary>Gives the caller a copy of its own.</summary>
    public async Task<GenericEventResponse> GetAsync(
        Func<Task<GenericEventResponse>> fetch,
        bool forceRefresh,
        CancellationToken ct
    )
    {
        string context = _contextKey();
        GenericEventResponse list = await _lists.GetAsync(context, fetch, forceRefresh || IsOld(context), ct);
        if (context != _contextKey())
            throw new OperationCanceledException("The list of events was meant for another account.");
        if (!list.ok)
            throw new InvalidOperationException("The server has refused the list of events.");

        GenericEventResponse copy = Game.Own<WireJson>().Copy(list);
        copy.serverNowUtcMs = _utcNow();
        foreach (GenericEventStatus over in copy.events.Where(one => one.HasEnded(copy.serverNowUtcMs)))
            over.End();
        return copy;
    }

    /// <summary>Takes over the new state of one event, which the server tells after each change.</summary>
    public void ApplyStatus(GenericEventResponse response)
    {
        if (response.status is not { eventId.Length: > 0 } status)
            return;
        string context = _contextKey();
        if (
            _lists.Last(context) is { } known
            && known.events.FindIndex(one => one.eventId == status.eventId) is >= 0 and var place
        )
        {
            bool areOthersNew = _lists.Fresh(context) is not null && !IsOld(context);
            WireJson json = Game.Own<WireJson>();
            GenericEventResponse list = json.Copy(known);
            list.events[place] = json.Copy(status);
            _lists.Update(list, context);
            if (areOthersNew)
                return;
        }
        Invalidate();
    }

    /// <summary>The next call asks the server. A call that is waiting already gets a newer answer, too.</summary>
    public void Invalidate() => _lists.Expire();

    /// <summary>A new round of a mini-game's rewards has begun since the last answer.</summary>
    bool IsOld(string context)
    {
        long now = _utcNow();
        return _lists
                .Fresh(context)
                ?.events.Exists(one =>
                    one is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 }
                    && one.minigameResetsAtUtcMs <= now
                    && !one.HasEnded(now)
                ) == true;
    }
}
