/// <summary>
/// The player's best scores at the border, one for each season: those of this device, and those that the leaderboard
/// last showed for him. A stored number below 0 counts as 0.
/// </summary>
public sealed class RaidBests(SaveLoadDataManager save)
{
    /// <summary>
    /// Writes a score into the list if it is the best of its season. Of two equal ones, the quicker wins.
    /// </summary>
    /// <returns>Whether it is.</returns>
    public static bool Raise(List<BorderBlockadeBestScoreSave> bests, BorderBlockadeBestScoreSave raid)
    {
        long score = Math.Max(0, raid.bestScore);
        int time = Math.Max(0, raid.clearTimeMilliseconds);
        BorderBlockadeBestScoreSave? best = BestIn(bests, raid.eventId);
        if (best is null)
            bests.Add(best = new() { eventId = raid.eventId });
        else if ((score, -time).CompareTo((Math.Max(0, best.bestScore), -Math.Max(0, best.clearTimeMilliseconds))) <= 0)
            return false;
        best.bestScore = score;
        best.difficulty = raid.difficulty;
        best.clearTimeMilliseconds = time;
        return true;
    }

    /// <summary>Keeps the score of a fight if it is the best of its season.</summary>
    /// <returns>Whether it is.</returns>
    public bool Record(string? eventId, BorderBlockadeDifficulty difficulty, long score, int milliseconds)
    {
        if (score < 0 || string.IsNullOrWhiteSpace(eventId))
            return false;
        var raid = new BorderBlockadeBestScoreSave
        {
            eventId = eventId,
            difficulty = difficulty,
            bestScore = score,
            clearTimeMilliseconds = milliseconds,
        };
        if (!Raise(save.Local.borderBlockadeBestScores, raid))
            return false;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    /// <summary>The best score on this device, over all difficulties; null for none.</summary>
    public long? BestOf(string eventId) => Find(eventId) is { } best ? Math.Max(0, best.bestScore) : null;

    /// <summary>Remembers what the leaderboard shows as the player's score, unless it showed more before.</summary>
    public void RecordShown(string? eventId, long score)
    {
        if (score < 0 || string.IsNullOrWhiteSpace(eventId))
            return;
        if (save.Local.borderBlockadeLeaderboardBestScoreCache.Find(cache => cache.eventId == eventId) is { } known)
        {
            if (score <= Math.Max(0, known.bestScore))
                return;
            known.bestScore = score;
        }
        else
            save.Local.borderBlockadeLeaderboardBestScoreCache.Add(new() { eventId = eventId, bestScore = score });
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>The score that the leaderboard last showed; null for none.</summary>
    public long? ShownOf(string eventId) =>
        save.Local.borderBlockadeLeaderboardBestScoreCache.Find(cache => cache.eventId == eventId) is { } known
            ? Math.Max(0, known.bestScore)
            : null;

    /// <summary>The better one of <see cref="BestOf"/> and <see cref="ShownOf"/>; null for none.</summary>
    public long? HighestOf(string eventId) => new[] { BestOf(eventId), ShownOf(eventId) }.Max();

    BorderBlockadeBestScoreSave? Find(string eventId) => BestIn(save.Local.borderBlockadeBestScores, eventId);

    static BorderBlockadeBestScoreSave? BestIn(List<BorderBlockadeBestScoreSave> bests, string eventId) =>
        bests
            .Where(raid => raid.eventId == eventId)
            .OrderByDescending(static raid => Math.Max(0, raid.bestScore))
            .ThenBy(static raid => Math.Max(0, raid.clearTimeMilliseconds))
            .FirstOrDefault();
}
