/// <summary>One step of an achievement whose reward was taken.</summary>
public sealed class AchievementClaimStateEntry
{
    public string? achievementId;
    public int tierOrder;
    public long claimedAtTicks;
}
