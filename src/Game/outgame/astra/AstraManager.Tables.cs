using Engine;

/// <summary>What the levels are worth, and the gifts that the player has reached so far.</summary>
public sealed partial class AstraManager
{
    /// <summary>Can be set by a scene that has tables of its own.</summary>
    public AstraProgressionConfig? config;
    public AstraRewardTable? rewardTable;

    public AstraProgressionConfig Config =>
        config ?? Game.Of<Content>().Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath);
    public AstraRewardTable RewardTable =>
        rewardTable ?? Game.Of<Content>().Get<AstraRewardTable>(AstraRewardTable.ResourcePath);

    public int GetAttackBonusValue() => AttackLevel * Config.attackBonusPerLevel;

    public int GetHpBonusValue() => HpLevel * Config.hpBonusPerLevel;

    public int GetReachedStageIndex() => RewardTable.GetReachedRewardCount(TotalLevel);

    public AstraRewardEntry? GetCurrentRewardEntry() => RewardTable.GetCurrentReward(TotalLevel);

    /// <summary>The sum of all reached gifts of that kind.</summary>
    public float GetTotalRewardValue(AstraRewardType type) =>
        RewardTable.SumRewardValueThroughReached(TotalLevel, type);

    /// <summary>How many gifts of that kind were reached.</summary>
    public int GetRewardCount(AstraRewardType type)
    {
        int count = 0;
        for (int i = GetReachedStageIndex() - 1; i >= 0; i--)
            if (RewardTable.rewards[i].rewardType == type)
                count++;
        return count;
    }

    /// <summary>The highest value of the reached gifts of that kind, and never less than the fallback.</summary>
    public float GetMaxRewardValue(AstraRewardType type, float fallback)
    {
        float highest = fallback;
        for (int i = GetReachedStageIndex() - 1; i >= 0; i--)
            if (RewardTable.rewards[i].rewardType == type)
                highest = Math.Max(highest, RewardTable.rewards[i].value);
        return highest;
    }

    /// <summary>The highest tier of stardust that the gifts have unlocked; 0 for none.</summary>
    public int GetUnlockedStardustLevel() => (int)MathF.Round(GetMaxRewardValue(AstraRewardType.UnlockStardustTier, 0));

    /// <summary>How much more satiety grows back by itself.</summary>
    public int GetMaxSatietyBonus() => (int)MathF.Round(GetTotalRewardValue(AstraRewardType.MaxSatietyFlat));

    /// <summary>How much more karma the player gains: 0.1 for a tenth more.</summary>
    public float GetKarmaGainBonusFraction() => GetTotalRewardValue(AstraRewardType.KarmaGainPercent) / 100;

    static AstraProgressionConfig SharedConfig => Instance.Config;
}
