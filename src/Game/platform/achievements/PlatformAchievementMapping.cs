namespace OutGame.Platform;

/// <summary>One achievement of the platform, and the step of ours that earns it.</summary>
public sealed class PlatformAchievementMapping
{
    public string key = "";

    /// <summary>The name of an <see cref="AchievementTriggerType"/>.</summary>
    public string triggerType = "";

    public int tierOrder = 1;
    public string googleAchievementId = "";
    public string gameCenterAchievementId = "";

    /// <summary>Null for anything but a name: numbers mean something else in each version.</summary>
    public AchievementTriggerType? Trigger =>
        Enum.TryParse(triggerType, out AchievementTriggerType found) && found.ToString() == triggerType ? found : null;
}
