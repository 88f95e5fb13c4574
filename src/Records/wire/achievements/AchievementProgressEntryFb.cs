/// <summary>How often something was done that achievements count.</summary>
public sealed class AchievementProgressEntryFb
{
    public int triggerType;
    public int progress;
}
