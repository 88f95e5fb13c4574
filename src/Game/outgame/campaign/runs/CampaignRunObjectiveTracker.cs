using Engine;

/// <summary>Tells <see cref="MeasuredRun"/> what happens in the run that is played.</summary>
public static class CampaignRunObjectiveTracker
{
    static MeasuredRun Run => Game.Own<MeasuredRun>();
    static double Now => Game.Current.Clock.Time;

    public static bool IsTracking => Run.IsUnderWay;

    /// <param name="route">Without one, nothing is measured.</param>
    public static void BeginRun(CampaignStageRoute? route)
    {
        Run.Begin(route);
        SaveLoadDataManager.Instance.SetCampaignObjectivePlayerHitCount(0, saveToDisk: false);
    }

    /// <summary>Continues a saved run.</summary>
    public static void RestoreForContinue(CampaignStageRoute? route, int persistedPlayerHitCount) =>
        Run.Begin(route, persistedPlayerHitCount, SaveLoadDataManager.Instance.ActiveRun.bossMilliseconds);

    /// <summary>Called for each hit that takes health or shield.</summary>
    public static void RecordPlayerHit() => Run.CountHit();

    public static void BeginBossEncounter() => Run.BeginBoss(Now);

    public static void RecordBossDefeated() => Run.EndBoss(Now);

    /// <inheritdoc cref="MeasuredRun.Of"/>
    public static CampaignStageClearMetrics CreateSnapshot(CampaignStageRoute? route) => Run.Of(route);

    public static void CompleteRun(CampaignStageRoute route)
    {
        if (Run.Of(route).metricsComplete)
            Run.Begin(null);
    }
}
