using Engine;
using OutGame.Backend;

/// <summary>
/// Asks the server whether a run may go on. It may have ended on another device. Without a line the copy on this device counts:
/// nobody loses a run on a train.
/// </summary>
static class ServerRunCheck
{
    const float PauseSeconds = 0.25f;

    public enum Answer { GoesOn, IsOver, BelongsToAnother }

    public static async Task<Answer> Ask(string runId, CancellationToken ct)
    {
        // It can't know a run whose beginning still waits here.
        while (IsStartWaiting(runId)) await Task.Delay(TimeSpan.FromSeconds(PauseSeconds), Game.Current.Clock, ct);
        try
        {
            RunValidateContinueResponse answer = await BackendClients.Save.ValidateContinueAsync(runId, ct);
            if (!answer.ok) return AnswerOf(answer.error);
            BackendEtagCache.UpdateLocal(answer.etag);
            return answer.runInProgress ? Answer.GoesOn : Answer.IsOver;
        }
        catch (BackendApiException refusal) { return AnswerOf(refusal.Code); }
        catch (BackendCallException) { return Answer.GoesOn; }
    }

    static Answer AnswerOf(string? code) => code switch
    {
        "ERR_NO_ACTIVE_RUN" => Answer.IsOver,
        "ERR_RUN_ID_MISMATCH" or "FAILED_PRECONDITION" or "PERMISSION_DENIED" => Answer.BelongsToAnother,
        _ => Answer.GoesOn,
    };

    static bool IsStartWaiting(string runId) => DurableOutboundQueue.SnapshotForUid(SaveLoadDataManager.Instance?.Identity.Owner)
        .Any(item => item.type == QueueItemType.WalletSpendSatiety && OutboundExecution.Payload<DurableOutboundQueue.WalletSpendSatietyPayload>(item)?.clientRunId == runId);
}
