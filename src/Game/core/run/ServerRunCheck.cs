using Engine;
using OutGame.Backend;

/// <summary>
/// Asks the server whether a run may go on, since it may have ended on another device. Without a connection it may, so
/// that nobody loses a run on a train.
/// </summary>
static class ServerRunCheck
{
    const float PauseSeconds = 0.25f;

    public enum Answer
    {
        GoesOn,
        IsOver,
        BelongsToAnother,
    }

    public static async Task<Answer> Ask(string runId, CancellationToken ct)
    {
        // The server can't know a run whose beginning still waits here.
        while (IsStartWaiting(runId))
            await Task.Delay(TimeSpan.FromSeconds(PauseSeconds), Game.Current.Clock, ct);
        ServerAnswer<RunValidateContinueResponse> answer = await BackendClient.Ask(
            BackendClients.Save.ValidateContinueAsync(runId, ct)
        );
        if (answer.Granted is { runInProgress: true })
            PaidRun.Know(runId);
        return answer.Granted is { runInProgress: false } ? Answer.IsOver : AnswerOf(answer.Refused);
    }

    /// <summary>Whether the run goes on for the server, which knows only runs that were paid for.</summary>
    public static async Task<bool> IsPaid(string runId) =>
        (await BackendClient.Ask(BackendClients.Save.ValidateContinueAsync(runId, CancellationToken.None))).Granted
            is { runInProgress: true };

    /// <summary>Tells the server to which floor the hero goes.</summary>
    /// <returns>Whether the run may go on there; null without a clear answer.</returns>
    public static async Task<bool?> AskFloor(int next, CancellationToken ct)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        var floor = new SaveCheckpointRequest
        {
            runId = save.ActiveRun.runId,
            nextFloor = next,
            stageIndex = save.CurrentStageIndex,
            stageType = (int)save.CurrentStage,
            survivedFloor1Based = next + 1,
        };
        ServerAnswer<SaveCheckpointResponse> answer = await BackendClient.Ask(
            BackendClients.Save.CheckpointAsync(floor, ct)
        );
        if (answer.Granted is not null)
            return true;
        return IsFinal(answer.Refused) ? false : null;
    }

    static Answer AnswerOf(string? code) =>
        code switch
        {
            "ERR_NO_ACTIVE_RUN" => Answer.IsOver,
            _ => IsFinal(code) ? Answer.BelongsToAnother : Answer.GoesOn,
        };

    /// <summary>Whether asking again can't change the answer.</summary>
    static bool IsFinal(string? code) => code is "ERR_RUN_ID_MISMATCH" or "FAILED_PRECONDITION" or "PERMISSION_DENIED";

    static bool IsStartWaiting(string runId) =>
        DurableOutboundQueue
            .SnapshotForUid(SaveLoadDataManager.Instance.Identity.Owner)
            .Any(item =>
                item.type == QueueItemType.WalletSpendSatiety
                && item.Payload<DurableOutboundQueue.WalletSpendSatietyPayload>()?.clientRunId == runId
            );
}
