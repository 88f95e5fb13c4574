using System.Globalization;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// Satiety that comes back because the next room of a run was missing. The server hears of the failure itself, so that
/// it ends the run too. All that it must know stands in the item's key.
/// </summary>
static class RunRefund
{
    public const string Source = "room_instantiate_failure";

    const string Prefix = "roomInstFail:";

    public static string KeyOf(string runId, int floor, int next) =>
        string.Create(CultureInfo.InvariantCulture, $"{Prefix}{runId}:{floor}:{next}");

    /// <summary>Null for the key of anything else.</summary>
    public static RunAbortRoomInstantiateFailureRequest? TryRead(string key) =>
        key.StartsWith(Prefix, StringComparison.Ordinal)
        && key[Prefix.Length..].Split(':') is [var runId, var floor, var next]
        && int.TryParse(floor, CultureInfo.InvariantCulture, out int from)
        && int.TryParse(next, CultureInfo.InvariantCulture, out int to)
            ? new()
            {
                runId = runId,
                currentFloor = from,
                nextFloor = to,
                reason = Source,
                idempotencyKey = key,
            }
            : null;

    /// <summary>A run that has ended before gives nothing back, and the server's count stands.</summary>
    public static async Task<ExecuteResult> Tell(
        QueueItem item,
        RunAbortRoomInstantiateFailureRequest failed,
        CancellationToken ct
    )
    {
        RunAbortRoomInstantiateFailureResponse answer = await BackendClients.Save.AbortRoomInstantiateFailureAsync(
            failed,
            ct
        );
        UntoldChanges.MarkTold(item);
        UserCurrencyManager
            .Instance.RefreshSatietyFromCloudAsync(showLoading: false)
            .Watch("reading the satiety that came back");
        if (!answer.ok)
            Log.Warning($"[queue] no refund for run {DurableOutboundQueue.UidSuffix(failed.runId)}: {answer.error}");
        return ExecuteResult.Success;
    }
}
