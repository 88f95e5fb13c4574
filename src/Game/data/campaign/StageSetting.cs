using System.Diagnostics.CodeAnalysis;

/// <summary>
/// One stage as it is played: its floors, how strong its enemies are, what it pays and what it may offer.
/// </summary>
public sealed class StageSetting : IChecked, ICompleted
{
    public const float RecommendedBaseAttack = 100;
    public const float RecommendedBaseHp = 80;
    public const float RecommendedCriticalRate = 0.2f;
    public const float RecommendedCriticalDamage = 1.75f;

    public required StageType stageType;
    public int totalFloors = 10;
    public float enemyHpMultiplier = 1;
    public float enemyAtkMultiplier = 1;
    public float enemySpeedMultiplier = 1;

    /// <summary>Calculated when the file was read. <see cref="RecommendedCombatPower"/> calculates it anew.</summary>
    public int recommendedCombatPower;

    public List<StageClearRewardEntry> clearRewards = [];
    public List<StageClearRewardEntry> firstClearRewards = [];

    /// <summary>Nothing reads it: what each victory pays stands in <see cref="clearRewards"/>.</summary>
    public List<StageClearRewardEntry> repeatClearRewards = [];

    /// <summary>0.1 for a tenth more karma.</summary>
    public float karmaGainBonusFraction;

    /// <summary>How many more enemies come in each combat room.</summary>
    public int extraEnemySpawnCount;

    /// <summary>
    /// On earlier floors, foes have as many places as otherwise on this one. Without it the first ones have none for
    /// <see cref="extraEnemySpawnCount"/>.
    /// </summary>
    public int foesAsOnFloor;
    public bool use4x4Bingo;
    public List<StageCharacterOfferPool> characterOfferPools = [];
    public List<KarmaCardEffect> karmaNegativePool = [];

    /// <summary>Offered to heroes who aren't among <see cref="characterOfferPools"/>.</summary>
    public List<KarmaCardEffect> karmaPositivePool = [];

    /// <summary>
    /// The combat power for this stage alone. The campaign shows that of <see cref="CampaignCatalogData"/>.
    /// </summary>
    public int RecommendedCombatPower => CalculateRecommendedCombatPower();

    public int CalculateRecommendedCombatPower()
    {
        float hp =
            Math.Max(0, enemyHpMultiplier)
            * RecommendedBaseAttack
            * (RecommendedCriticalDamage * (1 + RecommendedCriticalRate));
        return (int)MathF.Round(hp + Math.Max(0, enemyAtkMultiplier) * RecommendedBaseHp);
    }

    public void RefreshRecommendedCombatPower() => recommendedCombatPower = CalculateRecommendedCombatPower();

    public bool TryGetCharacterOfferPool(PlayerType playerType, [NotNullWhen(true)] out StageCharacterOfferPool? pool)
    {
        pool = characterOfferPools.Find(one => one.playerType == playerType);
        return pool is not null;
    }

    public void Check(ContentCheck check)
    {
        check.That(totalFloors >= 1, totalFloors);
        check.That(stageType != StageType.None, stageType);
    }

    public void Complete() => RefreshRecommendedCombatPower();
}
