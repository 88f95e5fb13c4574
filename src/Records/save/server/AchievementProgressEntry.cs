/// <summary>The running total of what some achievements count.</summary>
public sealed class AchievementProgressEntry
{
    public AchievementTriggerType triggerType;
    public int progress;
}
