using Engine;

/// <summary>
/// Measures during a run what the stars of a stage depend on: how often the hero was hit, and how long the boss fight
/// took.
/// </summary>
public static class CampaignRunObjectiveTracker
{
    static MeasuredRun Run => Game.Own<MeasuredRun>();

    public static bool IsTracking => Run.Route is not null;

    /// <param name="route">Without one, nothing is measured.</param>
    public static void BeginRun(CampaignStageRoute? route)
    {
        Run.Begin(route, MostHitsThatCount(route), hits: 0);
        SaveLoadDataManager.Instance.SetCampaignObjectivePlayerHitCount(0, saveToDisk: false);
    }

    /// <summary>Continues a saved run. The time of a boss fight isn't saved, because the fight begins anew.</summary>
    public static void RestoreForContinue(CampaignStageRoute? route, int persistedPlayerHitCount) =>
        Run.Begin(route, MostHitsThatCount(route), persistedPlayerHitCount);

    /// <summary>Called for each hit that takes health or shield.</summary>
    public static void RecordPlayerHit()
    {
        if (Run.TryCountHit() && Run.MostHits > 0)
            SaveLoadDataManager.Instance.SetCampaignObjectivePlayerHitCount(Run.Hits, saveToDisk: true);
    }

    public static void BeginBossEncounter() => Run.BeginBoss(Game.Current.Clock.Time);

    public static void RecordBossDefeated() => Run.EndBoss(Game.Current.Clock.Time);

    /// <summary>The values are marked as incomplete when another stage was measured.</summary>
    public static CampaignStageClearMetrics CreateSnapshot(CampaignStageRoute? route) =>
        Run.Route?.IsSame(route) != true
            ? new()
            : new()
            {
                playerHitCount = Run.Hits,
                bossDefeatElapsedMilliseconds = Run.BossMilliseconds ?? -1,
                metricsComplete = true,
            };

    public static void CompleteRun(CampaignStageRoute route)
    {
        if (route.IsSame(Run.Route))
            Run.Begin(null, mostHits: 0, hits: 0);
    }

    /// <summary>
    /// One more hit than a star allows, because further ones change nothing. 0 where no star depends on hits.
    /// </summary>
    static int MostHitsThatCount(CampaignStageRoute? route)
    {
        if (route is not { IsValid: true, difficulty: CampaignDifficulty.Normal })
            return 0;
        int allowed = -1;
        foreach (
            CampaignStageObjectiveDefinition objective in CampaignProgressService.GetObjectiveDefinitions(
                CampaignCatalogData.LoadDefault().GetChapter(route.chapterId),
                route.difficulty,
                route.stageIndex
            )
        )
            if (objective.type == CampaignStageObjectiveType.HitCountAtMost)
                allowed = Math.Max(allowed, objective.intValue);
        return allowed is < 0 or int.MaxValue ? 0 : allowed + 1;
    }
}
