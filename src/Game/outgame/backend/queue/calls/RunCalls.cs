using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Tells the server what happens in a run after it was paid for. <see cref="RunPayment"/> tells the beginning, and
/// <see cref="RunEndCalls"/> the end.
/// </summary>
static class RunCalls
{
    static ISaveBackendClient Runs => BackendClients.Save;

    /// <summary>The id of the run that the item belongs to; null if it belongs to none.</summary>
    public static string? RunOf(QueueItem item) =>
        item.type switch
        {
            QueueItemType.RunRecordDeath => item.Payload<RunRecordDeathPayload>()?.runId,
            QueueItemType.CampaignRecordDeath => item.Payload<CampaignRecordDeathPayload>()?.runId,
            QueueItemType.RunRecordClear => item.Payload<RunRecordClearPayload>()?.runId,
            QueueItemType.ProgressRecordChapterClear => item.Payload<ProgressChapterClearPayload>()?.runId,
            QueueItemType.RunConfirmClear => item.Payload<RunConfirmClearPayload>()?.runId,
            QueueItemType.WalletAddSatiety => RunRefund.TryRead(item.idempotencyKey)?.runId,
            QueueItemType.RunSubmitSessionReport => ReportOf(item)?.runId,
            _ => null,
        };

    /// <summary>
    /// Whether an item of any run is waiting. Until it is sent, the server's counts are behind those of this device.
    /// </summary>
    public static bool IsAnyWaiting(string uid) =>
        SnapshotForUid(uid)
            .Any(static item => item.type == QueueItemType.WalletSpendSatiety || RunOf(item) is not null);

    public static async Task<ExecuteResult> Clear(QueueItem item, RunRecordClearPayload said, CancellationToken ct)
    {
        RunRecordClearResponse answer = await Runs.RecordClearAsync(
            said.runId,
            said.stageIndex,
            item.idempotencyKey,
            ct
        );
        // A repeated answer tells an old count.
        if (answer.ok && !answer.idempotent)
            SaveLoadDataManager.Instance.Server.clearCount = answer.clearCount;
        return SuccessIf(answer.ok);
    }

    public static async Task<ExecuteResult> ChapterClear(
        QueueItem item,
        ProgressChapterClearPayload said,
        CancellationToken ct
    )
    {
        ProgressRecordChapterClearResponse answer = await Runs.RecordChapterClearAsync(
            said.chapterIndex,
            said.runId,
            item.idempotencyKey,
            ct
        );
        if (answer.ok && !answer.idempotent)
        {
            ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
            server.chapterClearCount = answer.chapterClearCount;
            server.highestChapterCleared = answer.highestChapterCleared;
        }
        return SuccessIf(answer.ok);
    }

    public static async Task<ExecuteResult> EventAttempt(
        QueueItem item,
        RunBeginEventAttemptPayload said,
        CancellationToken ct
    ) => SuccessIf((await BeginEventAttempt(said, ct)).ok);

    public static Task<RunBeginEventAttemptResponse> BeginEventAttempt(
        RunBeginEventAttemptPayload said,
        CancellationToken ct
    ) =>
        Runs.BeginEventAttemptAsync(
            new()
            {
                attemptId = said.attemptId,
                mode = said.mode,
                level = said.level,
                rewardMultiplier = said.rewardMultiplier,
                entryCostType = said.entryCostType,
                entryCostAmount = said.entryCostAmount,
            },
            ct
        );

    public static async Task<ExecuteResult> Report(
        QueueItem item,
        RunSubmitSessionReportPayload said,
        CancellationToken ct
    )
    {
        if (!BackendFeatureFlags.IsRunSessionReportReady)
            return ExecuteResult.NotSent;
        if (ReportOf(item) is not { runId.Length: > 0, reportSeq: > 0 } report)
            // A newer item without a report: the server has it already, but the game was closed before the queue was
            // written without the item.
            return said.requestJson.Length == 0 ? ExecuteResult.Success : ExecuteResult.DeadLetter;
        report.clientUid = item.uid;
        RunSubmitSessionReportResponse answer = await Runs.SubmitSessionReportAsync(report, ct);
        if (!answer.ok && !answer.idempotent)
            return ExecuteResult.Retry;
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

    /// <summary>Forgets a refused report. Otherwise it would be added to the queue again and again.</summary>
    public static void ForgetReport(QueueItem item)
    {
        if (ReportOf(item) is { } report)
            RunSessionReportBuffer.AcknowledgePending(item.uid, report.runId, report.reportSeq);
    }

    static ExecuteResult SuccessIf(bool isDone) => isDone ? ExecuteResult.Success : ExecuteResult.Retry;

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
