using System.Globalization;
using Engine;

/// <summary>
/// The player's best score of a season according to the leaderboard. It is read once each time the window of the border
/// is opened.
/// </summary>
sealed class RaidBoardScore
{
    /// <summary>The season whose score was asked for.</summary>
    string? _asked;

    /// <summary>0 for a player without a score. Null until the board has been read.</summary>
    public long? Best { get; private set; }

    /// <param name="known">Called once the score is known.</param>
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

    /// <summary>
    /// Reads the score from its text: the number beside it ends at two billion, which later seasons exceed.
    /// </summary>
    static long ScoreOf(LeaderboardEntryDto? entry) =>
        entry is null ? 0
        : long.TryParse(entry.scoreText, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out long whole)
            ? whole
        : Math.Max(0, entry.scorePrimary);
}
