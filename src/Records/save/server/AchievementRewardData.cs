/// <summary>What a step of an achievement gives.</summary>
public sealed class AchievementRewardData
{
    public string? rewardKey;
    public int amount = 1;
    public string? param;
}
