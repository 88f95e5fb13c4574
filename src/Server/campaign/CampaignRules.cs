namespace Server;

/// <summary>What holds for all chapters: how strong a hero should be, and what stars are worth.</summary>
[Folder("campaign/catalog")]
public sealed class CampaignRules : ContentRecord
{
    public required float recommendedCombatPowerCoefficient;
    public List<StarGift> starRewardMilestones = [];
}

public sealed class StarGift
{
    public required string rewardId;
    public required int requiredStars,
        shineCrystalAmount;
}
