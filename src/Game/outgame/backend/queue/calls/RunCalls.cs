using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>How a run went. All of it is told behind the payment of its run.</summary>
static class RunCalls
{
    static ISaveBackendClient Runs => BackendClients.Save;
    static UserCurrencyManager? Purse => UserCurrencyManager.InstanceOrNone;

    /// <summary>The run that an item tells of; null for items that tell of none.</summary>
    public static string? RunOf(QueueItem item) => item.type switch
    {
        QueueItemType.RunRecordDeath => OutboundExecution.Payload<RunRecordDeathPayload>(item)?.runId,
        QueueItemType.CampaignRecordDeath => OutboundExecution.Payload<CampaignRecordDeathPayload>(item)?.runId,
        QueueItemType.RunRecordClear => OutboundExecution.Payload<RunRecordClearPayload>(item)?.runId,
        QueueItemType.ProgressRecordChapterClear => OutboundExecution.Payload<ProgressChapterClearPayload>(item)?.runId,
        QueueItemType.RunConfirmClear => OutboundExecution.Payload<RunConfirmClearPayload>(item)?.runId,
        QueueItemType.WalletAddSatiety => RunRefund.TryRead(item.idempotencyKey)?.runId,
        QueueItemType.RunSubmitSessionReport => ReportIn(OutboundExecution.Payload<RunSubmitSessionReportPayload>(item))?.runId,
        _ => null,
    };

    /// <summary>Until it is told, the server counts less than this device.</summary>
    public static bool IsAnyWaiting(string uid) => SnapshotForUid(uid).Any(static item => item.type == QueueItemType.WalletSpendSatiety || RunOf(item) is not null);

    public static async Task<ExecuteResult> Death(QueueItem item, RunRecordDeathPayload said, CancellationToken ct)
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        RunRecordDeathV3Response answer = await Runs.RecordDeathAsync(said.runId, item.idempotencyKey, said.claimReward, said.stageIndex, said.clearedFloors, said.rewardMultiplier, ct);
        if (!answer.ok) return ExecuteResult.Retry;
        TakeStarSeeds(answer.rewardClaimed, answer.starSeedBalanceAfter, answer.idempotent);
        return !said.claimReward || answer.rewardClaimed || await DeathReward.Grant(said.runId, said.stageIndex + 1, said.clearedFloors, 0, said.rewardMultiplier, said.rewardScale) ? ExecuteResult.Success : ExecuteResult.Retry;
    }

    public static async Task<ExecuteResult> CampaignDeath(QueueItem item, CampaignRecordDeathPayload said, CancellationToken ct)
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        RunRecordDeathV3Response answer = await BackendClients.Campaign.RecordDeathAsync(new()
        {
            runId = said.runId, route = said.route, rewardStageOrder = said.rewardStageOrder, stageTotalFloors = said.stageTotalFloors,
            clearedFloors = said.clearedFloors, rewardMultiplier = said.rewardMultiplier, idempotencyKey = item.idempotencyKey,
        }, ct);
        if (!answer.ok) return ExecuteResult.Retry;
        TakeStarSeeds(answer.rewardClaimed, answer.starSeedBalanceAfter, answer.idempotent);
        return answer.rewardClaimed || await DeathReward.Grant(said.runId, said.rewardStageOrder, said.clearedFloors, said.stageTotalFloors, said.rewardMultiplier, said.rewardScale) ? ExecuteResult.Success : ExecuteResult.Retry;
    }

    public static async Task<ExecuteResult> Clear(QueueItem item, RunRecordClearPayload said, CancellationToken ct) =>
        SuccessIf((await Runs.RecordClearAsync(said.runId, said.stageIndex, item.idempotencyKey, ct)).ok);

    public static async Task<ExecuteResult> ChapterClear(QueueItem item, ProgressChapterClearPayload said, CancellationToken ct) =>
        SuccessIf((await Runs.RecordChapterClearAsync(said.chapterIndex, said.runId, item.idempotencyKey, ct)).ok);

    public static async Task<ExecuteResult> EventAttempt(QueueItem item, RunBeginEventAttemptPayload said, CancellationToken ct) => SuccessIf((await Runs.BeginEventAttemptAsync(new()
    {
        attemptId = said.attemptId, mode = said.mode, level = said.level, rewardMultiplier = said.rewardMultiplier, entryCostType = said.entryCostType, entryCostAmount = said.entryCostAmount,
    }, ct)).ok);

    public static async Task<ExecuteResult> ConfirmClear(QueueItem item, RunConfirmClearPayload said, CancellationToken ct)
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        if (RouteInKey.Read(item.idempotencyKey) is { } route) return await ConfirmRoute(route, said.runId, RouteInKey.ReadMeasured(item.idempotencyKey), ct);
        int question = CampaignProgressService.CountQuestion();
        RunConfirmClearResponse answer = said.useV2
            ? await Runs.ConfirmRunClearV2Async(said.runId, said.clearedStageIndex, said.claimReward, said.rewardMultiplier, ct)
            : await Runs.ConfirmRunClearAsync(said.runId, said.clearedStageIndex, said.claimReward, said.rewardMultiplier, ct);
        if (!answer.ok) return ExecuteResult.Retry;
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
        BackendEtagCache.UpdateLocal(answer.etag);
        ShopManager.InstanceOrNone?.Members.FollowClear(new() { chapterId = StageManager.FirstChapterId, stageIndex = said.clearedStageIndex });
        if (answer.grantedClearRewards is { Count: > 0 }) Purse?.SyncBalancesAsync(silent: true).Watch("reading the purse");
        if (!said.useV2) return ExecuteResult.Success;
        TakeStarSeeds(answer.rewardClaimed, answer.starSeedBalanceAfter, isRepeated: false);
        TakeEquipment(answer);
        CampaignProgressService.ApplyAuthoritativeProgress(answer.campaignProgress, saveImmediately: true, question);
        return ExecuteResult.Success;
    }

    /// <summary>What opens behind it the server tells at once.</summary>
    static async Task<ExecuteResult> ConfirmRoute(CampaignStageRoute route, string runId, CampaignStageClearMetrics measured, CancellationToken ct)
    {
        CampaignConfirmClearResponse answer = await CampaignProgressService.ConfirmClearAsync(runId, route, ct, measured);
        if (!answer.ok) return ExecuteResult.Retry;
        ShopManager.InstanceOrNone?.Members.FollowClear(route);
        if (answer.serverRewardClaimed) Purse?.SyncBalancesAsync(silent: true).Watch("reading the purse");
        return ExecuteResult.Success;
    }

    public static async Task<ExecuteResult> Report(QueueItem item, RunSubmitSessionReportPayload said, CancellationToken ct)
    {
        if (!BackendFeatureFlags.IsRunSessionReportReady) return ExecuteResult.NotSent;
        if (ReportIn(said) is not { runId.Length: > 0, reportSeq: > 0 } report) return ExecuteResult.DeadLetter;
        report.clientUid = item.uid;
        RunSubmitSessionReportResponse answer = await Runs.SubmitSessionReportAsync(report, ct);
        if (!answer.ok && !answer.idempotent) return ExecuteResult.Retry;
        RunSessionReportBuffer.AcknowledgePending(item.uid, report.runId, report.reportSeq);
        UntoldChanges.MarkTold(item);
        if (item.uid == PurseCalls.Uid) ShellCollectEventService.Instance.ApplySessionReportShellSettlement(answer.eventCoin, answer.shellDailyDropCount, answer.shellDailyDropCap);
        return ExecuteResult.Success;
    }

    /// <summary>Or the device would put it into the queue again for ever.</summary>
    public static void ForgetReport(QueueItem item)
    {
        if (ReportIn(OutboundExecution.Payload<RunSubmitSessionReportPayload>(item)) is { } report) RunSessionReportBuffer.AcknowledgePending(item.uid, report.runId, report.reportSeq);
    }

    static ExecuteResult SuccessIf(bool isDone) => isDone ? ExecuteResult.Success : ExecuteResult.Retry;

    static RunSubmitSessionReportRequest? ReportIn(RunSubmitSessionReportPayload? said)
    {
        try { return string.IsNullOrEmpty(said?.requestJson) ? null : Game.Own<WireJson>().Read<RunSubmitSessionReportRequest>(said.requestJson); }
        catch (WireJsonException) { return null; }
    }

    static void TakeEquipment(RunConfirmClearResponse answer)
    {
        if (EquipmentService.ApplyAuthoritativeSnapshot(answer.equipmentState) is not { } pieces || EquipmentManager.InstanceOrNone is not { } equipment) return;
        if (equipment.ApplyServerList(pieces, collectNewInstanceIds: answer.firstClearRewardGranted) is { Count: > 0 } won) SaveLoadDataManager.InstanceOrNone?.MarkPendingEquipmentInventoryPins(won);
    }

    /// <param name="isRepeated">The answer tells of an earlier time.</param>
    static void TakeStarSeeds(bool isClaimed, int balance, bool isRepeated)
    {
        if (isRepeated) Purse?.SyncBalancesAsync(silent: true).Watch("reading the purse");
        else if (isClaimed && balance >= 0) Purse?.ApplyBalancesSnapshotFromServer(new() { ["StarSeed"] = balance });
    }
}
