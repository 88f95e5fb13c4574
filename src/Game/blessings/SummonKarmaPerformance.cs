using Engine;

/// <summary>
/// How strong the summons of blessings and heroes are, how large they are drawn, and whether each comes twice.
/// </summary>
public static class SummonKarmaPerformance
{
    public const float VisualScalePerformanceRatio = 1f / 3;
    public const float OutcomeGreatSuccessBonus = 1,
        OutcomeSuccessBonus = 0.5f,
        OutcomeFailurePenalty = 0.3f;

    /// <summary>The damage as a multiple of the usual one. With 0 nothing is summoned.</summary>
    public static float GetPerformanceMultiplier(AttributeSystem? attr, bool isDuplicateSpawn)
    {
        if (attr?.Tuning is not { } tuning)
            return 1;
        float usual = 1 + tuning.SummonPerformanceBonus;
        if (isDuplicateSpawn)
            return tuning.SummonDuplicatePerformance > 0 ? usual * tuning.SummonDuplicatePerformance : 0;
        return tuning.SummonOutcomeRollEnabled ? usual * RollOutcomeMultiplier() : usual;
    }

    public static float RollOutcomeMultiplier() =>
        Game.Of<IChance>().Part() switch
        {
            < 1f / 3 => 1 + OutcomeGreatSuccessBonus,
            < 2f / 3 => 1 + OutcomeSuccessBonus,
            _ => 1 - OutcomeFailurePenalty,
        };

    public static bool ShouldSpawnDuplicate(AttributeSystem? attr) =>
        attr is { Tuning.SummonDuplicateChance: > 0 and var chance } && Game.Of<IChance>().NextDouble() < chance;

    public static float GetVisualScaleMultiplier(float performanceMultiplier) =>
        (performanceMultiplier - 1) * VisualScalePerformanceRatio + 1;
}
