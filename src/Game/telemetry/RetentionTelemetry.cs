using Engine;
using OutGame.Backend;

namespace OutGame.Analytics;

/// <summary>Tells what players come back for. Nobody collects it yet, so it is only logged.</summary>
public static class RetentionTelemetry
{
    public static void OnRunResumed() => Log.Info("[analytics] run_resumed");

    /// <param name="runResult">"clear" or "death".</param>
    public static void OnRunResultFinalized(string runResult) => Log.Info($"[analytics] run_result result={runResult}");

    /// <param name="phase">"viewed".</param>
    /// <param name="entryId">What exactly was seen of it.</param>
    public static void ReportContent(string contentId, string phase, string entryId) =>
        Log.Info($"[analytics] rt_content content={contentId} phase={phase} entry={entryId}");

    /// <param name="phase">"confirmed" or "rejected", by the server.</param>
    /// <param name="claimableCount">How many rewards there were to take.</param>
    /// <param name="resourceId">The one of which there was most.</param>
    public static void ReportReward(string source, string rewardId, string phase, long? claimableCount, string? resourceId, long? amount, string ownerUid) =>
        Log.Info($"[analytics] reward source={source} reward={rewardId} phase={phase} claimable={claimableCount} resource={resourceId} amount={amount} account={DurableOutboundQueue.UidSuffix(ownerUid)}");
}
