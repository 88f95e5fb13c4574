using Engine;

/// <summary>What upgrades cost, and what their levels unlock.</summary>
public partial class AstraManager
{
    const int MaxStatLevel = 500;

    /// <summary>For scenes that want tables of their own.</summary>
    public AstraProgressionConfig? progressionConfig;
    public AstraRewardTable? rewardTable;

    public AstraProgressionConfig GetConfig => progressionConfig ??= Game.Of<Content>().Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath);
    public AstraRewardTable GetRewardTable => rewardTable ??= Game.Of<Content>().Get<AstraRewardTable>(AstraRewardTable.ResourcePath);

    /// <summary>The highest tier that was reached; 0 for none.</summary>
    public int GetUnlockedStardustLevel
    {
        get
        {
            if (SaveLoadDataManager.Instance?.Server is not { } server) return 0;
            float highest = 0;
            for (int i = GetRewardTable.GetReachedRewardCount(server.astraAttackLevel + server.astraHpLevel); i > 0; i--)
                if (GetRewardTable.GetRewardByReachedIndex(i) is { rewardType: AstraRewardType.UnlockStardustTier } tier) highest = Math.Max(highest, tier.value);
            return (int)MathF.Round(highest);
        }
    }

    /// <summary>How many rewards of that kind were reached.</summary>
    public int GetRewardCount(AstraRewardType type) =>
        SaveLoadDataManager.Instance?.Server is not { } server ? 0
        : GetRewardTable.rewards.Take(GetRewardTable.GetReachedRewardCount(server.astraAttackLevel + server.astraHpLevel)).Count(reward => reward.rewardType == type);

    /// <summary>How much more satiety grows back by itself.</summary>
    public int GetMaxSatietyBonus() => SaveLoadDataManager.InstanceOrNone?.Server is not { } server ? 0
        : (int)MathF.Round(GetRewardTable.SumRewardValueThroughReached(Math.Clamp(server.astraAttackLevel, 0, MaxStatLevel) + Math.Clamp(server.astraHpLevel, 0, MaxStatLevel), AstraRewardType.MaxSatietyFlat));

    public int GetUpgradeCostForStatLevel(int reachedStatLevel) => GetConfig.GetUpgradeCostForLevel(Math.Clamp(reachedStatLevel, 1, MaxStatLevel));
}
