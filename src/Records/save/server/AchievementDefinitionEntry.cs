/// <summary>An achievement as the server defines it.</summary>
public sealed class AchievementDefinitionEntry
{
    public string? achievementId;
    /// <summary>
    /// Progress is kept by this type, not by achievementId, so achievements with the same trigger
    /// share one running total.
    /// </summary>
    public AchievementTriggerType triggerType;
    public string? title;
    public string? description;
    public string? iconKey;
    public bool isHidden;
    public int sortOrder;
    public List<AchievementTierDefinitionEntry> tiers = [];
}
