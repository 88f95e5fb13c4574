using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Analytics;

/// <summary>Tells what players come back for. Nobody collects it yet, so it is only logged.</summary>
public static class RetentionTelemetry
{
    public static void OnRunResumed() => Log.Info("[analytics] run_resumed");

    public static void OnSignInStarted(bool isAuto) => Log.Info($"[analytics] login phase=started auto={isAuto}");
    public static void OnSignInSucceeded() => Log.Info("[analytics] login phase=succeeded");
    public static void OnSignInFailed(string errorReason) => Log.Info($"[analytics] login phase=failed reason={errorReason}");

    /// <summary>What is told from now on is told of this player.</summary>
    public static void NotifyOwnerCommitted(AuthResult? auth) => Log.Info($"[analytics] owner account={DurableOutboundQueue.UidSuffix(auth?.FirebaseUser?.UserId)}");

    public static void NotifyOwnerCleared() => Log.Info("[analytics] owner account=");

    /// <param name="runResult">"clear" or "death".</param>
    public static void OnRunResultFinalized(string runResult) => Log.Info($"[analytics] run_result result={runResult}");

    /// <param name="phase">"viewed".</param>
    /// <param name="entryId">What exactly was seen of it.</param>
    public static void ReportContent(string contentId, string phase, string entryId) =>
        Log.Info($"[analytics] rt_content content={contentId} phase={phase} entry={entryId}");

    /// <param name="required">Stages, as players count them; 0 when it is no number that is missing.</param>
    public static void ReportContentLocked(string contentId, string lockReason, int required, int current, string entryId) =>
        Log.Info($"[analytics] rt_content content={contentId} phase=locked reason={lockReason} required={required} current={current} entry={entryId}");

    /// <param name="phase">"confirmed" or "rejected", by the server.</param>
    /// <param name="claimableCount">How many rewards there were to take.</param>
    /// <param name="resourceId">The one of which there was most.</param>
    public static void ReportReward(string source, string rewardId, string phase, long? claimableCount, string? resourceId, long? amount, string ownerUid) =>
        Log.Info($"[analytics] reward source={source} reward={rewardId} phase={phase} claimable={claimableCount} resource={resourceId} amount={amount} account={DurableOutboundQueue.UidSuffix(ownerUid)}");

    /// <param name="phase">"local_applied" or "rejected".</param>
    public static void ReportAction(string action, string target, string phase) => Log.Info($"[analytics] rt_action action={action} target={target} phase={phase}");
}
