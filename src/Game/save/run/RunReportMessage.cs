using OutGame.Auth;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.RunSubmitSessionReportPayload;

/// <summary>
/// Sends the report of a run, which <see cref="RunSessionReportBuffer"/> keeps until the server has it.
/// </summary>
sealed class RunReportMessage : MessageWith<Payload>
{
    /// <summary>The shells in it are counted by <see cref="RunSessionReportBuffer"/>.</summary>
    public override (string What, int Amount)? ChangeOf(QueueItem item) => (UntoldChanges.Shells, 0);

    public override string? RunOf(QueueItem item) => ReportOf(item)?.runId;

    public override Task Undo(QueueItem item)
    {
        if (ReportOf(item) is { } report)
        {
            // Otherwise it would be added to the queue again and again.
            RunSessionReportBuffer.AcknowledgePending(item.uid, report.runId, report.reportSeq);
            ShellCollectEventService.Instance.TakeBack(report.eventShellDropTotal);
        }
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        if (!BackendFeatureFlags.IsRunSessionReportReady)
            return ExecuteResult.NotSent;
        if (ReportOf(item) is not { runId.Length: > 0, reportSeq: > 0 } report)
            // A newer item without a report: the server has it already, but the game was closed before the queue was
            // written without the item.
            return said.requestJson.Length == 0 ? ExecuteResult.Success : ExecuteResult.DeadLetter;
        report.clientUid = item.uid;
        report.secondsAgo = item.SecondsAgo();
        RunSubmitSessionReportResponse answer = await BackendClients.Save.SubmitSessionReportAsync(report, ct);
        if (!answer.ok && !answer.idempotent)
            return item.TryLater(answer.error);
        RunSessionReportBuffer.AcknowledgePending(item.uid, report.runId, report.reportSeq);
        UntoldChanges.MarkTold(item);
        if (item.uid == AuthRuntimeContext.Uid)
            ShellCollectEventService.Instance.ApplySessionReportShellSettlement(
                answer.eventCoin,
                answer.shellDailyDropCount,
                answer.shellDailyDropCap
            );
        return ExecuteResult.Success;
    }

    static RunSubmitSessionReportRequest? ReportOf(QueueItem item)
    {
        try
        {
            return RunSessionReportDispatcher.RequestOf(item);
        }
        catch (WireJsonException)
        {
            return null;
        }
    }
}
