using Engine;
using OutGame.Backend;

/// <summary>The seasons of the border as the server last told them.</summary>
sealed class RaidOverview
{
    const double LongestSeconds = 60;

    readonly BorderBlockadeService _raid;
    readonly ReadCache<Told?> _told;

    /// <summary>Which leaderboard there was according to the last answer.</summary>
    (string, string, string, string, bool) _ranking;

    public RaidOverview(BorderBlockadeService raid)
    {
        _raid = raid;
        // Null is never kept.
        _told = new(static told => LifetimeOf(told!.Answer)) { TakeOver = told => TakeOver(told!) };
    }

    public BorderBlockadeGetActiveEventsResponse? Peek(bool allowStale) =>
        (allowStale ? _told.Last() : _told.Fresh())?.Answer;

    public async Task<BorderBlockadeGetActiveEventsResponse?> Get(bool forceRefresh, CancellationToken ct)
    {
        try
        {
            Told? told = await _told.GetAsync(Ask, forceRefresh, ct);
            return told?.Answer ?? (forceRefresh ? null : Peek(allowStale: true));
        }
        catch (OperationCanceledException)
        {
            return null;
        }
    }

    /// <summary>Lets the next caller ask anew. Until then screens can still show the old answer.</summary>
    public void Expire() => _told.Expire();

    /// <summary>
    /// Writes into a season what another answer has told of it. One about all seasons that is still on its way may be
    /// older, so nobody gets it.
    /// </summary>
    public void Change(string eventId, Action<BorderBlockadeSeasonStatus> change)
    {
        if (_raid.FindSeason(eventId) is { } season)
            change(season);
        Expire();
        _raid.TellOverview();
    }

    public void Forget() => _told.Invalidate();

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

    /// <summary>Everything in an answer that says which leaderboard there is and whether it is open.</summary>
    static (string, string, string, string, bool) RankingOf(BorderBlockadeGetActiveEventsResponse overview) =>
        (
            overview.currentContentSeasonId,
            overview.latestCompletedContentSeasonId,
            overview.rankingBoardId,
            overview.rankingResultState,
            overview.rankingAvailable
        );

    async Task<Told?> Ask()
    {
        ServerAnswer<BorderBlockadeGetActiveEventsResponse?> told = await BackendClient.Ask(
            BackendClients.BorderBlockade.GetActiveEventsAsync(
                new() { appVersion = Application.Version },
                CancellationToken.None
            )
        );
        return told.Said is { } answer ? new(answer, told.Asked) : null;
    }

    void TakeOver(Told told)
    {
        BorderBlockadeGetActiveEventsResponse answer = told.Answer;
        answer.ok = true;
        foreach (BorderBlockadeSeasonStatus season in answer.seasons)
        {
            season.nextEnterableDifficulty = HighestOpen(season);
            RaidCoins.Take(season.rewardItemId, season.currencyAccountId, season.rewardBalance, told.Asked);
        }
        // With another leaderboard, what was read of the old one is of no use.
        if (_ranking != RankingOf(answer))
            LeaderboardService.ClearAccountScopedCache();
        _ranking = RankingOf(answer);
        _raid.TellOverview();
    }

    /// <summary>
    /// The highest difficulty that is open, worked out from the player's victories if the server doesn't say.
    /// </summary>
    static int HighestOpen(BorderBlockadeSeasonStatus season) =>
        season.nextEnterableDifficulty > 0
            ? Math.Min(season.nextEnterableDifficulty, BorderBlockadeService.MaxDifficultyForSeason(season))
            : OpenAfterVictories(season);

    /// <summary>An answer serves until one of its seasons ends, but at most a minute.</summary>
    static TimeSpan LifetimeOf(BorderBlockadeGetActiveEventsResponse answer)
    {
        long now = DailyResetPolicy.NowUtcMs;
        double seconds = LongestSeconds;
        foreach (BorderBlockadeSeasonStatus season in answer.seasons)
            if (season.endsAtUtcMs > now)
                seconds = Math.Min(seconds, (season.endsAtUtcMs - now) / 1000.0);
        return TimeSpan.FromSeconds(seconds);
    }

    sealed record Told(BorderBlockadeGetActiveEventsResponse Answer, ReadTicket Asked);
}
