/// <summary>How often something was done that achievements count.</summary>
public sealed class AchievementProgressEntryFb
{
    /// <summary>A value of <see cref="AchievementTriggerType"/>.</summary>
    public int triggerType;
    public int progress;
}
