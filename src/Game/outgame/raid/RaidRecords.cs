/// <summary>The best raids: on this device, and as the leaderboard last showed them.</summary>
public sealed class RaidRecords(SaveLoadDataManager save)
{
    /// <summary>False when there was a better one. Of two equal scores, the quicker one counts.</summary>
    public bool Record(string? eventId, BorderBlockadeDifficulty difficulty, long score, int milliseconds)
    {
        if (score < 0 || string.IsNullOrWhiteSpace(eventId))
            return false;
        int time = Math.Max(0, milliseconds);
        BorderBlockadeBestScoreSave? best = Find(eventId);
        if (best is null)
        {
            best = new() { eventId = eventId };
            save.Local.borderBlockadeBestScores.Add(best);
        }
        else if (score < best.bestScore)
            return false;
        else if (score == Math.Max(0, best.bestScore) && time >= Math.Max(0, best.clearTimeMilliseconds))
            return false;
        best.bestScore = score;
        best.difficulty = difficulty;
        best.clearTimeMilliseconds = time;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    /// <summary>The best score on this device, over all difficulties; null for none.</summary>
    public long? BestOf(string eventId) => Find(eventId) is { } best ? Math.Max(0, best.bestScore) : null;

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

    BorderBlockadeBestScoreSave? Find(string eventId) =>
        save
            .Local.borderBlockadeBestScores.Where(raid => raid.eventId == eventId)
            .OrderByDescending(raid => Math.Max(0, raid.bestScore))
            .ThenBy(raid => Math.Max(0, raid.clearTimeMilliseconds))
            .FirstOrDefault();
}
