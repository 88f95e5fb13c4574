namespace Server;

/// <summary>What holds for all chapters: their order, how strong a hero should be, and what stars are worth.</summary>
[Folder("campaign/catalog")]
public sealed class CampaignRules : ContentRecord
{
    public const string ResourceName = "CampaignCatalog";

    public required float recommendedCombatPowerCoefficient;

    /// <summary>In the order in which they are played.</summary>
    public List<Chapter> chapters = [];
    public List<StarGift> starRewardMilestones = [];
}

public sealed class StarGift
{
    public required string rewardId;
    public required int requiredStars,
        shineCrystalAmount;
}
