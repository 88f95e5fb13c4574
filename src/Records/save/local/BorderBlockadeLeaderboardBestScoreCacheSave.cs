/// <summary>The player's best raid as last seen on the leaderboard.</summary>
public sealed class BorderBlockadeLeaderboardBestScoreCacheSave
{
    public string eventId = "";
    public long bestScore;
}
