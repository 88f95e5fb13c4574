/// <summary>How often something was done that achievements count.</summary>
public sealed class AchievementProgressEntryFb
{
    /// <summary>An <see cref="AchievementTriggerType"/>.</summary>
    public int triggerType;
    public int progress;
}
