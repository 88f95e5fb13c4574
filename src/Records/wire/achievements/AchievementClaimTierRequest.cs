/// <summary>Takes the reward of one tier.</summary>
public sealed class AchievementClaimTierRequest
{
    public string achievementId = "";
    public int tierOrder;
    public string catalogId = "";
    public string idempotencyKey = "";
    public List<AchievementProgressEntryFb> progressEntries = [];

    /// <summary>When it was counted.</summary>
    public long clientTimestampTicks;
}
