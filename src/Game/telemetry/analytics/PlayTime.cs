using OutGame.Analytics;

/// <summary>How long this player has played, as the save keeps it.</summary>
public static class PlayTime
{
    /// <summary>Older saves know only whole runs; the counter begins from those.</summary>
    public static void EnsureCounted(GameSaveData data)
    {
        LocalData local = data.local;
        long known = Math.Max(0, local.analyticsCumulativePlayTimeMs);
        if (!local.analyticsCumulativePlayTimeInitialized)
        {
            int running = data.activeRun.runInProgress ? data.activeRun.runtimePlaySeconds : 0;
            known = Math.Max(
                known,
                AnalyticsCumulativePlayTime.SecondsToMilliseconds(
                    AnalyticsCumulativePlayTime.CalculateSeconds(local.totalPlaySeconds, running, 0)
                )
            );
        }
        local.analyticsCumulativePlayTimeMs = known;
        local.analyticsCumulativePlayTimeInitialized = true;
    }

    /// <summary>Called when one save replaces another. The time that was played never becomes less by that.</summary>
    public static void Preserve(GameSaveData before, GameSaveData now)
    {
        EnsureCounted(before);
        EnsureCounted(now);
        now.local.analyticsCumulativePlayTimeMs = Math.Max(
            before.local.analyticsCumulativePlayTimeMs,
            now.local.analyticsCumulativePlayTimeMs
        );
    }

    /// <summary>The run's seconds join the lifetime total, once.</summary>
    public static void FoldRun(SaveLoadDataManager save)
    {
        save.Local.totalPlaySeconds = (int)
            Math.Clamp((long)save.Local.totalPlaySeconds + save.Runtime.playSeconds, 0, int.MaxValue);
        save.ActiveRun.runtimePlaySeconds = 0;
        save.Runtime.playSeconds = 0;
    }
}
