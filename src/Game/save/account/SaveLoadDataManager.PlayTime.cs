using OutGame.Analytics;

/// <summary>How long this player has played.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Older saves know only whole runs; the counter begins from those.</summary>
    public static void EnsureAnalyticsCumulativePlayTimeInitialized(GameSaveData? data)
    {
        if (data is null) return;
        LocalData local = data.local;
        long known = Math.Max(0, local.analyticsCumulativePlayTimeMs);
        if (!local.analyticsCumulativePlayTimeInitialized)
        {
            int running = data.activeRun.runInProgress ? data.activeRun.runtimePlaySeconds : 0;
            known = Math.Max(known, AnalyticsCumulativePlayTime.SecondsToMilliseconds(AnalyticsCumulativePlayTime.CalculateSeconds(local.totalPlaySeconds, running, 0)));
        }
        (local.analyticsCumulativePlayTimeMs, local.analyticsCumulativePlayTimeInitialized) = (known, true);
    }

    /// <summary>The game controller calls it, since it counts on from there: <see cref="GameManager.FoldRunPlayTime"/>.</summary>
    public void AccumulateAndClearRuntimePlayTime()
    {
        RunRuntime runtime = EnsureRuntime();
        Local.totalPlaySeconds = (int)Math.Clamp((long)Local.totalPlaySeconds + runtime.playSeconds, 0, int.MaxValue);
        ActiveRun.runtimePlaySeconds = 0;
        runtime.playSeconds = 0;
    }
}
