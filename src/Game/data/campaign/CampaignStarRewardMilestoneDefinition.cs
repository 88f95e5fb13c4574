/// <summary>What a number of stars is worth.</summary>
public sealed class CampaignStarRewardMilestoneDefinition
{
    /// <summary>Saves and servers hold it.</summary>
    public string rewardId = "";
    public int requiredStars = 10;
    public int shineCrystalAmount = 300;
}
