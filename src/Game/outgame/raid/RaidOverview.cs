using Engine;
using OutGame.Backend;

/// <summary>
/// The season as the server last told it. An answer that something newer has overtaken changes nothing.
/// </summary>
sealed class RaidOverview(BorderBlockadeService raid)
{
    const double LongestSeconds = 60;

    BorderBlockadeGetActiveEventsResponse? _known;
    Task<BorderBlockadeGetActiveEventsResponse?>? _shared;
    double? _freshUntil;
    int _generation;
    long _asked,
        _accepted;

    public bool IsFresh => _freshUntil is not null;

    static double Now => Game.Current.Clock.SinceStart.TotalSeconds;

    public BorderBlockadeGetActiveEventsResponse? Peek(bool allowStale) =>
        _known is { ok: true } known && (allowStale || Now < _freshUntil) ? known : null;

    public async Task<BorderBlockadeGetActiveEventsResponse?> Get(bool forceRefresh, CancellationToken ct)
    {
        if (!forceRefresh && _known is { ok: true } known)
            raid.Coins.RestoreInBag(known.seasons);
        if (!forceRefresh && Peek(allowStale: false) is { } fresh)
            return fresh;
        Task<BorderBlockadeGetActiveEventsResponse?> asked =
            forceRefresh ? Fetch()
            : _shared is { IsCompleted: false } shared ? shared
            : _shared = Fetch();
        BorderBlockadeGetActiveEventsResponse? answer = null;
        // Who gives up leaves the others waiting.
        try
        {
            answer = await asked.WaitAsync(ct);
        }
        catch (OperationCanceledException) { }
        return answer ?? (forceRefresh ? null : Peek(allowStale: true));
    }

    /// <summary>An answer that is on its way counts no more.</summary>
    public void Invalidate(bool alsoKnown)
    {
        _generation++;
        (_shared, _freshUntil) = (null, null);
        if (alsoKnown)
            _known = null;
    }

    public void Forget()
    {
        Invalidate(alsoKnown: true);
        (_asked, _accepted) = (0, 0);
    }

    /// <summary>Null while its board is closed.</summary>
    public static string? ShownRanking(BorderBlockadeGetActiveEventsResponse? overview)
    {
        if (overview is not { ok: true })
            return null;
        string?[] named =
        [
            overview.currentContentSeasonId,
            overview.latestCompletedContentSeasonId,
            overview.rankingBoardId,
            overview.rankingResultState,
        ];
        if (!overview.rankingAvailable && Array.Exists(named, static id => !string.IsNullOrEmpty(id)))
            return null;
        if (Array.Find(named[..2], static id => !string.IsNullOrEmpty(id)) is { } content)
            return content;
        return overview.seasons is [var first, ..]
            ? first.clientConfigId.Length > 0
                ? first.clientConfigId
                : first.eventId
            : null;
    }

    static (string?, string?, string?, string?, bool?) RankingOf(BorderBlockadeGetActiveEventsResponse? overview) =>
        (
            overview?.currentContentSeasonId,
            overview?.latestCompletedContentSeasonId,
            overview?.rankingBoardId,
            overview?.rankingResultState,
            overview?.rankingAvailable
        );

    async Task<BorderBlockadeGetActiveEventsResponse?> Fetch()
    {
        int generation = _generation;
        long number = ++_asked;
        long coins = raid.Coins.Generation;
        RewardSettlement.ReadTicket account = RewardSettlement.CaptureReadTicket();
        BorderBlockadeGetActiveEventsResponse? answer = (
            await BackendClient.Ask(
                BackendClients.BorderBlockade.GetActiveEventsAsync(
                    new() { appVersion = Application.Version },
                    CancellationToken.None
                )
            )
        ).Said;
        if (answer is null || generation != _generation || number < _accepted)
            return null;
        answer.ok = true;
        foreach (BorderBlockadeSeasonStatus season in answer.seasons)
            season.nextEnterableDifficulty = HighestOpen(season);
        raid.Coins.Reconcile(answer.seasons, coins);
        // Another season, or the same one in another state: what was read of its board is of no use.
        if (RankingOf(_known) != RankingOf(answer))
            LeaderboardService.ClearAccountScopedCache();
        _known = answer;
        _accepted = number;
        _freshUntil = Now + SecondsOf(answer);
        raid.Coins.TakeOver(answer.seasons, account);
        raid.TellOverview();
        return answer;
    }

    /// <summary>The two easiest are open from the beginning.</summary>
    static int HighestOpen(BorderBlockadeSeasonStatus season)
    {
        int most = BorderBlockadeService.MaxDifficultyForSeason(season);
        int open =
            season.nextEnterableDifficulty > 0
                ? season.nextEnterableDifficulty
                : Math.Clamp(season.highestDifficultyCleared, 1, most) + 1;
        return Math.Min(open, most);
    }

    /// <summary>No season outlives its end here.</summary>
    static double SecondsOf(BorderBlockadeGetActiveEventsResponse answer)
    {
        long now = DailyResetPolicy.NowUtcMs;
        double seconds = LongestSeconds;
        foreach (BorderBlockadeSeasonStatus season in answer.seasons)
            if (season.endsAtUtcMs > now)
                seconds = Math.Min(seconds, (season.endsAtUtcMs - now) / 1000.0);
        return seconds;
    }
}
