using System.Globalization;
using Engine;

/// <summary>
/// The player's best fight of a season as its board tells it. It is asked for once, and again when the wall is seen
/// anew.
/// </summary>
sealed class RaidBoardScore
{
    string? _asked;

    /// <summary>0 for a player without a score. Null until the board has been read.</summary>
    public long? Best { get; private set; }

    /// <param name="known">Called when the score is known.</param>
    public void Ask(BorderBlockadeSeasonStatus season, Action known)
    {
        if (_asked == season.eventId)
            return;
        _asked = season.eventId;
        Best = null;
        Read(season.eventId, known).Watch("reading the best fight of a season");
    }

    public void Forget() => _asked = null;

    async Task Read(string eventId, Action known)
    {
        LeaderboardGetResponse answer = await LeaderboardService.Instance.GetAsync(
            LeaderboardService.CategoryBorderBlockade,
            null,
            forceRefresh: false,
            contextRadius: 1,
            CancellationToken.None
        );
        if (_asked != eventId || answer is not { ok: true, unsupported: false })
            return;
        Best = ScoreOf(answer.myEntry);
        if (answer.myEntry is not null)
            SaveLoadDataManager.Instance.CacheBorderBlockadeLeaderboardBestScore(eventId, Best.Value);
        known();
    }

    /// <summary>The text holds the whole score. The number ends at two billion, which later seasons exceed.</summary>
    static long ScoreOf(LeaderboardEntryDto? entry) =>
        entry is null ? 0
        : long.TryParse(entry.scoreText, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out long whole)
            ? whole
        : Math.Max(0, entry.scorePrimary);
}
