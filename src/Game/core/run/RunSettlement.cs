using Engine;
using OutGame.Analytics;

/// <summary>
/// Closes what was counted during a run, such as its events and achievements. Every mode ends with it.
/// </summary>
public static class RunSettlement
{
    /// <param name="result">"clear", "death", "camp" or "give_up".</param>
    public static void Begin(string result)
    {
        ItemFlight.FinishAll();
        RetentionTelemetry.OnRunResultFinalized(result);
        _ = SettleEvents(result);
        SaveLoadDataManager.Instance.Copies.Want();
        if (!RunSessionReportBuffer.HasAnyActive)
            return;
        AchievementManager.Instance.FlushPendingProgressAsync().Watch("telling of achievements");
        RunSessionReportDispatcher.FinalizeAndDispatch(SaveLoadDataManager.Instance.Identity.Owner, result);
    }

    /// <summary>
    /// Sends the reports of runs that ended when the game was closed. A run that may still go on keeps its report.
    /// </summary>
    public static void SettleLeft()
    {
        UnfinishedRaid.Settle();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.Identity.Owner is not { Length: > 0 } owner)
            return;
        bool mayGoOn =
            save.ActiveRun.runInProgress
            || save.Continues.Waiting is { } waiting
                && RunSessionReportBuffer.HasActiveFor(owner, waiting.activeRun.runId);
        if (!mayGoOn && RunSessionReportBuffer.HasAnyActive)
            RunSessionReportDispatcher.FinalizeAndDispatch(owner, "camp");
        else
            RunSessionReportDispatcher.DispatchPending(owner);
    }

    /// <summary>What can't be told now waits for the next camp.</summary>
    static async Task SettleEvents(string result)
    {
        try
        {
            await GenericEventRuntime.SettleCurrentRunAsync(result);
        }
        catch (Exception problem)
        {
            Log.Warning("[GenericEvent] settlement deferred: " + problem.Message);
        }
    }
}
