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
            return answer.runInProgress ? Answer.GoesOn : Answer.IsOver;
        }
        catch (BackendApiException refusal) { return AnswerOf(refusal.Code); }
        catch (BackendCallException) { return Answer.GoesOn; }
    }

    /// <summary>Tells it to which floor the hero goes. Null when nothing came that counts.</summary>
    public static async Task<Answer?> AskFloor(int next, CancellationToken ct)
    {
        if (SaveLoadDataManager.Instance is not { } save) return null;
        try
        {
            SaveCheckpointResponse answer = await BackendClients.Save.CheckpointAsync(new() { runId = save.ActiveRun.runId, nextFloor = next, stageIndex = save.CurrentStageIndex, stageType = (int)save.CurrentStage, survivedFloor1Based = next + 1 }, ct);
            return answer.ok ? Answer.GoesOn : Refused(answer.error);
        }
        catch (BackendApiException refusal) { return Refused(refusal.Code); }
        catch (BackendCallException) { return null; }

        Answer? Refused(string code)
        {
            Log.Warning($"[checkpoint] the server refuses floor {next} of run {DurableOutboundQueue.UidSuffix(save.ActiveRun.runId)}: {code}");
            return AnswerOf(code) == Answer.BelongsToAnother ? Answer.BelongsToAnother : null;
        }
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
