using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.RunRecordClearPayload;

/// <summary>Lets the server count a run that was won.</summary>
sealed class ClearCountMessage : MessageWith<Payload>
{
    public override string? RunOf(QueueItem item) => item.Payload<Payload>()?.runId;

    /// <summary>Only the server counts.</summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        RunRecordClearResponse answer = await BackendClients.Save.RecordClearAsync(
            said.runId,
            said.stageIndex,
            item.idempotencyKey,
            ct
        );
        if (!answer.ok)
            return ExecuteResult.Retry;
        // A repeated answer tells an old count.
        if (!answer.idempotent)
            SaveLoadDataManager.Instance.Server.clearCount = answer.clearCount;
        return ExecuteResult.Success;
    }
}
