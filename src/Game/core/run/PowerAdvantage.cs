/// <summary>A hero who is far stronger than the stage asks for takes less damage there.</summary>
static class PowerAdvantage
{
    const float TimesRecommended = 2,
        Reduction = 0.5f;

    /// <summary>Decides anew whether the hero has this advantage, and returns the answer.</summary>
    public static bool Refresh(Player? hero, StageType stageType)
    {
        if (hero?.AttributeSystem is not { } stats)
            return false;
        bool has = CampaignCatalogData.MeetsRecommendedCombatPowerRatio(
            stats.GetCombatPower(),
            RecommendedFor(stageType),
            TimesRecommended
        );
        stats.SetMultiplicativeIncomingDamageReduction(
            GameManager.RecommendedPowerDamageReductionSource,
            has ? Reduction : 0
        );
        return has;
    }

    /// <summary>0, for which nobody is strong enough, in special modes and outside of runs.</summary>
    static int RecommendedFor(StageType stageType)
    {
        if (
            SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Normal
            || !SaveLoadDataManager.Instance.ActiveRun.runInProgress
        )
            return 0;
        StageManager stage = StageManager.Instance;
        return stage.TryGetActiveCampaignRoute(out _, out StageSetting? onRoute)
            ? stage.CampaignCatalog.CalculateRecommendedCombatPower(onRoute)
            : stage.GetStageSetting(stageType)?.RecommendedCombatPower ?? 0;
    }
}
