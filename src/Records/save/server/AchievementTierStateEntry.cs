/// <summary>The highest step reached of one achievement.</summary>
public sealed class AchievementTierStateEntry
{
    public string? achievementId;
    public int completedTier;
    public long lastCompletedAtTicks;
}
