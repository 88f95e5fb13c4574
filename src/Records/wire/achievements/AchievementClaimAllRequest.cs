/// <summary>Takes all rewards that are due.</summary>
public sealed class AchievementClaimAllRequest
{
    public string catalogId = "";
    public string idempotencyKey = "";
    public List<AchievementProgressEntryFb> progressEntries = [];

    /// <summary>When it was counted.</summary>
    public long clientTimestampTicks;
}
