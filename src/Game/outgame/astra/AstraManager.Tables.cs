using Engine;

/// <summary>What the levels are worth, with the gifts that the player has reached so far.</summary>
public sealed partial class AstraManager
{
    /// <summary>
    /// Marks everything that the upgrades add to a hero's stats, so that it can be found and removed.
    /// </summary>
    static readonly object AstraSource = new();

    /// <summary>Marks a level that is only tried out.</summary>
    static readonly object NextLevelSource = new();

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

    public static bool IsStableCombatPowerSource(object? source) => source == AstraSource || source == NextLevelSource;

    /// <summary>Adds all bonuses to a hero's stats, in place of those that were added before.</summary>
    public void ApplyPermanentUpgradesTo(AttributeSystem stats)
    {
        stats.RemoveAllModifiersFromSource(AstraSource, emitDirty: false);
        Add(StatType.Hp, ModifierType.Const, GetHpBonusValue());
        Add(StatType.Attack, ModifierType.Const, GetAttackBonusValue());
        foreach (AstraRewardType gift in Enum.GetValues<AstraRewardType>())
            if (AstraStats.Of(gift, GetTotalRewardValue(gift)) is var (stat, type, amount))
                Add(stat, type, amount);
        if (Save.Runtime.player1.revivalAttack is > 0 and var raised)
            stats.AddModifier(StatType.Attack, new(raised, ModifierType.Percent, AstraSource, StatModifierLayer.Run));
        stats.SetDirty();

        void Add(StatType stat, ModifierType type, float amount)
        {
            if (amount > 0)
                stats.AddActionModifier(stat, new(amount, type, AstraSource, StatModifierLayer.Meta));
        }
    }

    /// <summary>By how much one more level of attack or health would raise a hero's power.</summary>
    public int GainOfLevel(AttributeSystem stats, AstraStatType stat)
    {
        (StatType raised, int amount) =
            stat == AstraStatType.Attack
                ? (StatType.Attack, Config.attackBonusPerLevel)
                : (StatType.Hp, Config.hpBonusPerLevel);
        return CombatPowerSnapshots.GainOf(stats, NextLevelSource, () =>
            stats.AddModifier(raised, new(amount, ModifierType.Const, NextLevelSource, StatModifierLayer.Meta))
        );
    }

    public int ApplyHealingReceivedBonus(Player? player, int healAmount)
    {
        float percent = GetTotalRewardValue(AstraRewardType.HealingReceivedPercent);
        if (player is null || healAmount < 1 || percent <= 0)
            return healAmount;
        return (int)MathF.Round((percent / 100 + 1) * healAmount);
    }

    /// <summary>Makes the hero's attack stronger until the run ends.</summary>
    /// <param name="part">As a fraction: 0.05 is 5 %.</param>
    internal void RaiseRevivalAttack(float part)
    {
        Save.Runtime.player1.revivalAttack += part;
        OnAstraChanged.Tell("astra");
    }

    static AstraProgressionConfig SharedConfig => Instance.Config;
}
