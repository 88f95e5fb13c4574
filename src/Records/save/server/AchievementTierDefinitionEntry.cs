/// <summary>One step of an achievement. Steps count from 1.</summary>
public sealed class AchievementTierDefinitionEntry
{
    public int tierOrder = 1;
    public int targetValue = 1;
    public AchievementRewardData? reward;
    public string? title;
    public string? description;
}
