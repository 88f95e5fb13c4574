namespace OutGame.Platform;

/// <summary>An achievement on the platform, and the tier of the game's own achievement that earns it.</summary>
public sealed class PlatformAchievementMapping
{
    public string key = "";

    /// <summary>The name of an <see cref="AchievementTriggerType"/>.</summary>
    public string triggerType = "";

    public int tierOrder = 1;
    public string googleAchievementId = "";
    public string gameCenterAchievementId = "";

    /// <summary>Null unless the text is a name: the numbers behind the names could change with a version.</summary>
    public AchievementTriggerType? Trigger =>
        Enum.TryParse(triggerType, out AchievementTriggerType found) && found.ToString() == triggerType ? found : null;
}
