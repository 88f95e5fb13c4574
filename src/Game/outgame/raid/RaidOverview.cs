using Engine;
using OutGame.Backend;

/// <summary>
/// The seasons of the border as the server last told them. An answer is ignored if a newer one came before it, or if it
/// was asked for before <see cref="Invalidate"/>.
/// </summary>
sealed class RaidOverview(BorderBlockadeService raid)
{
    const double LongestSeconds = 60;

    BorderBlockadeGetActiveEventsResponse? _known;

    /// <summary>The request that all callers share who don't force a new one.</summary>
    Task<BorderBlockadeGetActiveEventsResponse?>? _shared;

    /// <summary>Until when the answer is used without asking again. Null once it was declared old.</summary>
    double? _freshUntil;

    /// <summary>Grows with each <see cref="Invalidate"/>. Answers to questions from before it are ignored.</summary>
    int _generation;

    /// <summary>Questions are numbered: the last one that was sent, and the one whose answer is known.</summary>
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

    /// <summary>Declares the answer old, also one that is still on its way.</summary>
    /// <param name="alsoKnown">Whether to forget it completely. Otherwise screens can still show it.</param>
    public void Invalidate(bool alsoKnown)
    {
        _generation++;
        _shared = null;
        _freshUntil = null;
        if (alsoKnown)
            _known = null;
    }

    /// <summary>The id of the season whose leaderboard can be seen; null while there is none.</summary>
    public static string? ShownRanking(BorderBlockadeGetActiveEventsResponse? overview)
    {
        if (overview is not { ok: true })
            return null;
        string? content = FirstNamed(overview.currentContentSeasonId, overview.latestCompletedContentSeasonId);
        // An older server says nothing about leaderboards, and has one for each season.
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

    /// <summary>The first of the two that isn't empty.</summary>
    static string? FirstNamed(string id, string other) =>
        id.Length > 0 ? id
        : other.Length > 0 ? other
        : null;

    /// <summary>Waits for a request that others may share. If this caller gives up, they go on waiting.</summary>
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

    /// <summary>Everything in an answer that says which leaderboard there is and whether it is open.</summary>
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
        // With another leaderboard, what was read of the old one is of no use.
        if (RankingOf(_known) != RankingOf(answer))
            LeaderboardService.ClearAccountScopedCache();
        _known = answer;
        _accepted = number;
        _freshUntil = Now + SecondsOf(answer);
        raid.Coins.TakeOver(answer.seasons, account);
        raid.TellOverview();
        return answer;
    }

    /// <summary>
    /// The highest difficulty that is open, worked out from the player's victories if the server doesn't say.
    /// </summary>
    static int HighestOpen(BorderBlockadeSeasonStatus season) =>
        season.nextEnterableDifficulty > 0
            ? Math.Min(season.nextEnterableDifficulty, BorderBlockadeService.MaxDifficultyForSeason(season))
            : OpenAfterVictories(season);

    /// <summary>How many seconds an answer is used: until one of its seasons ends, but at most a minute.</summary>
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
