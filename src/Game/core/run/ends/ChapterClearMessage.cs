/*
 * Reports a finished chapter to the server and copies the counts of a first answer into the saved
 * server data.
 */
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.ProgressChapterClearPayload;

/// <summary>Lets the server count a chapter whose last stage was cleared.</summary>
sealed class ChapterClearMessage : MessageWith<Payload>
{
    /// <summary>
    /// RunEndAnswers.Refuse compares this id to drop the message when the server refuses the clear
    /// of the same run.
    /// </summary>
    public override string? RunOf(QueueItem item) => item.Payload<Payload>()?.runId;

    /// <summary>Only the server counts.</summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        ProgressRecordChapterClearResponse answer = await BackendClients.Save.RecordChapterClearAsync(
            said.chapterIndex,
            said.runId,
            item.idempotencyKey,
            ct
        );
        // A refusal here doesn't go through Refuse as that of a clear does: nothing is disowned,
        // and the item is tried again.
        if (!answer.ok)
            return ExecuteResult.Retry;
        // A repeated answer tells old counts.
        if (!answer.idempotent)
        {
            ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
            server.chapterClearCount = answer.chapterClearCount;
            server.highestChapterCleared = answer.highestChapterCleared;
        }
        return ExecuteResult.Success;
    }
}
