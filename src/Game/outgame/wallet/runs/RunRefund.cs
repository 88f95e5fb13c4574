using System.Globalization;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// Gives back the satiety of a run that was never begun, or that had to end because its next room could not be built.
/// The server is told of that, ends the run and refunds the price itself. All that it must know is in the item's key.
/// </summary>
static class RunRefund
{
    public const string Source = "room_instantiate_failure";

    const string Prefix = "roomInstFail:";

    public static string KeyOf(string runId, int floor, int next) =>
        string.Create(CultureInfo.InvariantCulture, $"{Prefix}{runId}:{floor}:{next}");

    /// <summary>Reads such a key; null for any other key.</summary>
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

    /// <summary>
    /// Sends the failure. For a run that had already ended, the server gives nothing back, and its count is taken over.
    /// </summary>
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
        UserCurrencyManager.Instance.Stamina.Read().Watch("reading the satiety that came back");
        if (!answer.ok)
            Log.Warning($"[queue] no refund for run {DurableOutboundQueue.UidSuffix(failed.runId)}: {answer.error}");
        return ExecuteResult.Success;
    }
}
