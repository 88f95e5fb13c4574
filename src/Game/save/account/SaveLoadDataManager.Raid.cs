/// <summary>The best raids: on this device, and as the leaderboard last showed them.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>False when there was a better one. Of two equal scores, the quicker one counts.</summary>
    public bool TryRecordBorderBlockadeBestScore(string? eventId, BorderBlockadeDifficulty difficulty, long score, int clearTimeMilliseconds)
    {
        // A score of 0 is valid, but a negative one or a blank event id leaves the save untouched.
        if (score < 0 || string.IsNullOrWhiteSpace(eventId)) return false;
        int time = Math.Max(0, clearTimeMilliseconds);
        BorderBlockadeBestScoreSave? best = BestRaid(eventId);
        // The first score of an event counts whatever it is, even 0. The new record joins the list
        // still empty; best refers to that same object, so the assignment below fills the stored
        // one.
        if (best is null) Local.borderBlockadeBestScores.Add(best = new() { eventId = eventId });
        else if (score < Math.Max(0, best.bestScore) || score == Math.Max(0, best.bestScore) && time >= Math.Max(0, best.clearTimeMilliseconds)) return false;
        (best.bestScore, best.difficulty, best.clearTimeMilliseconds) = (score, difficulty, time);
        SaveNowIfAllowed();
        return true;
    }

    /// <summary>
    /// The score is 0 both without a record and for a best of 0, so only the returned value tells
    /// them apart.
    /// </summary>
    public bool TryGetBorderBlockadeBestScore(string? eventId, out long score)
    {
        BorderBlockadeBestScoreSave? best = string.IsNullOrWhiteSpace(eventId) ? null : BestRaid(eventId);
        score = Math.Max(0, best?.bestScore ?? 0);
        return best is not null;
    }

    /// <summary>There is one best score for all difficulties.</summary>
    public bool TryGetBorderBlockadeBestScore(string? eventId, BorderBlockadeDifficulty difficulty, out long score) => TryGetBorderBlockadeBestScore(eventId, out score);

    /// <summary>
    /// The remembered score only rises: with 500 known, 400 or another 500 changes nothing and
    /// saves nothing.
    /// </summary>
    public void CacheBorderBlockadeLeaderboardBestScore(string? eventId, long score)
    {
        if (score < 0 || string.IsNullOrWhiteSpace(eventId)) return;
        if (Local.borderBlockadeLeaderboardBestScoreCache.Find(cache => cache.eventId == eventId) is { } known)
        {
            if (score <= Math.Max(0, known.bestScore)) return;
            known.bestScore = score;
        }
        else Local.borderBlockadeLeaderboardBestScoreCache.Add(new() { eventId = eventId, bestScore = score });
        SaveNowIfAllowed();
    }

    public bool TryGetCachedBorderBlockadeLeaderboardBestScore(string? eventId, out long score)
    {
        BorderBlockadeLeaderboardBestScoreCacheSave? known = Local.borderBlockadeLeaderboardBestScoreCache.Find(cache => cache.eventId == eventId);
        score = Math.Max(0, known?.bestScore ?? 0);
        return known is not null;
    }

    /// <summary>
    /// Should an event have several records, the highest score wins, then the shortest time: of 900
    /// in 80000 ms and 900 in 75000 ms, the second. Negative values rank as 0, as they do in the
    /// comparisons of the callers.
    /// </summary>
    BorderBlockadeBestScoreSave? BestRaid(string eventId) => Local.borderBlockadeBestScores.Where(raid => raid.eventId == eventId)
        .OrderByDescending(raid => Math.Max(0, raid.bestScore)).ThenBy(raid => Math.Max(0, raid.clearTimeMilliseconds)).FirstOrDefault();
}
