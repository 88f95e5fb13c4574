namespace Server;

/// <summary>The rules for all chapters: their order, the recommended combat power, and the gifts for stars.</summary>
[Folder("campaign/catalog")]
public sealed class CampaignRules : ContentRecord
{
    public const string ResourceName = "CampaignCatalog";

    public required float recommendedCombatPowerCoefficient;

    /// <summary>The chapters in the order in which they are played.</summary>
    public List<Chapter> chapters = [];
    public List<StarGift> starRewardMilestones = [];
}

public sealed class StarGift
{
    public required string rewardId;
    public required int requiredStars,
        shineCrystalAmount;
}
