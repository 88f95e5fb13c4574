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

    /// <summary>Numbers of questions: the last that was sent, and the newest whose answer counts.</summary>
    long _asked,
        _accepted;

    /// <summary>False once the answer was declared old.</summary>
    public bool IsValid => _freshUntil is not null;

    static double Now => Game.Current.Clock.SinceStart.TotalSeconds;

    public BorderBlockadeGetActiveEventsResponse? Peek(bool allowStale) =>
        allowStale || Now < _freshUntil ? _known : null;

    public async Task<BorderBlockadeGetActiveEventsResponse?> Get(bool forceRefresh, CancellationToken ct)
    {
        if (forceRefresh)
            return await WaitFor(Fetch(), ct);
        if (Peek(allowStale: true) is { } known)
            raid.Coins.RestoreInBag(known.seasons);
        if (Peek(allowStale: false) is { } fresh)
            return fresh;
        if (_shared is not { IsCompleted: false })
            _shared = Fetch();
        return await WaitFor(_shared, ct) ?? Peek(allowStale: true);
    }

    /// <summary>Declares the answer old. One that is on its way counts no more.</summary>
    public void Invalidate(bool alsoKnown)
    {
        _generation++;
        _shared = null;
        _freshUntil = null;
        if (alsoKnown)
            _known = null;
    }

    public void Forget()
    {
        Invalidate(alsoKnown: true);
        _asked = 0;
        _accepted = 0;
    }

    /// <summary>The season whose board can be seen; null while it is closed.</summary>
    public static string? ShownRanking(BorderBlockadeGetActiveEventsResponse? overview)
    {
        if (overview is not { ok: true })
            return null;
        string? content = FirstNamed(overview.currentContentSeasonId, overview.latestCompletedContentSeasonId);
        // A server that tells nothing of its boards has one for each season.
        bool knowsBoards =
            content is not null || FirstNamed(overview.rankingBoardId, overview.rankingResultState) is not null;
        if (knowsBoards && !overview.rankingAvailable)
            return null;
        return content
            ?? (overview.seasons is [var first, ..] ? FirstNamed(first.clientConfigId, first.eventId) : null);
    }

    /// <summary>The highest difficulty that the player's victories have opened.</summary>
    public static int OpenAfterVictories(BorderBlockadeSeasonStatus season) =>
        RaidRules.HighestOpen(season.highestDifficultyCleared, BorderBlockadeService.MaxDifficultyForSeason(season));

    static string? FirstNamed(string? id, string? other) =>
        !string.IsNullOrEmpty(id) ? id
        : !string.IsNullOrEmpty(other) ? other
        : null;

    /// <summary>Waits for a shared question. One caller can give up, and the others go on waiting.</summary>
    static async Task<BorderBlockadeGetActiveEventsResponse?> WaitFor(
        Task<BorderBlockadeGetActiveEventsResponse?> asked,
        CancellationToken ct
    )
    {
        try
        {
            return await asked.WaitAsync(ct);
        }
        catch (OperationCanceledException)
        {
            return null;
        }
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
        // If the season or its state has changed, what was read of the boards is old.
        if (RankingOf(_known) != RankingOf(answer))
            LeaderboardService.ClearAccountScopedCache();
        _known = answer;
        _accepted = number;
        _freshUntil = Now + SecondsOf(answer);
        raid.Coins.TakeOver(answer.seasons, account);
        raid.TellOverview();
        return answer;
    }

    /// <summary>The highest difficulty that is open, found out here if the server doesn't say it.</summary>
    static int HighestOpen(BorderBlockadeSeasonStatus season) =>
        season.nextEnterableDifficulty > 0
            ? Math.Min(season.nextEnterableDifficulty, BorderBlockadeService.MaxDifficultyForSeason(season))
            : OpenAfterVictories(season);

    /// <summary>How long the answer serves: never longer than one of its seasons.</summary>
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
