using Engine;

/// <summary>A quest of the day, as the player sees it.</summary>
public sealed class DailyQuestData : DailyQuestRule
{
    public required TextRecord titleKey;

    /// <summary>The text of the quest. It gets the target.</summary>
    public required TextRecord descriptionKey;
    public Picture? icon;
}
