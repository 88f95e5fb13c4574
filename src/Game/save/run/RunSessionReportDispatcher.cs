using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>Sends the reports of runs to the server.</summary>
public static class RunSessionReportDispatcher
{
    public static string BuildIdempotencyKey(string runId, int reportSeq) =>
        string.Create(CultureInfo.InvariantCulture, $"runSessionReport:{runId}:{reportSeq}");

    /// <summary>Closes the open report and sends it.</summary>
    public static void FinalizeAndDispatch(string uid, string runResult)
    {
        if (uid.Length == 0)
            return;
        RunSessionReportBuffer.FinalizeActive(runResult);
        DispatchPending(uid);
    }

    /// <summary>Sends all reports that aren't on their way yet.</summary>
    public static void DispatchPending(string uid)
    {
        if (
            !BackendFeatureFlags.IsRunSessionReportReady
            || RunSessionReportBuffer.SnapshotPendingForUid(uid) is not { Count: > 0 } reports
        )
            return;
        foreach (RunSessionReportBuffer.Report report in reports)
        {
            string key = BuildIdempotencyKey(report.runId, report.reportSeq);
            if (!DurableOutboundQueue.HasPending(uid, QueueItemType.RunSubmitSessionReport, key))
                // The report itself stays in its own file until the server has it.
                DurableOutboundQueue.Enqueue(
                    QueueItem.Of(uid, QueueItemType.RunSubmitSessionReport, key, payload: null)
                );
        }
        DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server of a run");
    }

    /// <summary>The report that an item of the queue stands for. Null when the server has it already.</summary>
    /// <exception cref="WireJsonException">
    /// The item has a copy of its own, from an older game, which is damaged.
    /// </exception>
    internal static RunSubmitSessionReportRequest? RequestOf(QueueItem item)
    {
        if (item.Payload<DurableOutboundQueue.RunSubmitSessionReportPayload>() is { requestJson: { Length: > 0 } copy })
            return Game.Own<WireJson>().Read<RunSubmitSessionReportRequest>(copy);
        return RunSessionReportBuffer.FindPending(item.uid, item.idempotencyKey) is { } report ? Request(report) : null;
    }

    /// <summary>The server gets whatever both records call by the same name.</summary>
    static RunSubmitSessionReportRequest Request(RunSessionReportBuffer.Report report)
    {
        var request = new RunSubmitSessionReportRequest { clientUid = report.uid, appVersion = Application.Version };
        WireJson json = Game.Own<WireJson>();
        json.ReadInto(json.Write(report), request);
        return request;
    }
}
