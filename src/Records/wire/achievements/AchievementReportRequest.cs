/// <summary>What the player has done, counted on his device.</summary>
public sealed class AchievementReportRequest
{
    public string catalogId = "";
    public List<AchievementProgressEntryFb> progressEntries = [];

    /// <summary>When it was counted.</summary>
    public long clientTimestampTicks;
}
