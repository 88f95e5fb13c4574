/// <summary>What a number of stars is worth.</summary>
public sealed class CampaignStarRewardMilestoneDefinition
{
    /// <summary>Saves and the server know the reward by this.</summary>
    public string rewardId = "";
    public int requiredStars = 10;
    public int shineCrystalAmount = 300;
}
