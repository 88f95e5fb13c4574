using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>How a run has ended. The server says whether it counts, and what it pays.</summary>
static class RunEndCalls
{
    static ISaveBackendClient Runs => BackendClients.Save;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    static RunVerdicts Verdicts => Game.Own<RunVerdicts>();

    public static async Task<ExecuteResult> Death(QueueItem item, RunRecordDeathPayload said, CancellationToken ct)
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        RunRecordDeathV3Response answer = await Runs.RecordDeathAsync(
            said.runId,
            item.idempotencyKey,
            said.claimReward,
            said.stageIndex,
            said.clearedFloors,
            said.rewardMultiplier,
            ct
        );
        if (!answer.ok)
            return Refuse(item, said.runId, answer.error);
        await TakeDeath(item, said.runId, answer, asked, ct);
        if (!said.claimReward || answer.rewardClaimed)
            return ExecuteResult.Success;
        bool isGranted = await DeathReward.Grant(
            said.runId,
            said.stageIndex + 1,
            said.clearedFloors,
            mostFloors: 0,
            said.rewardMultiplier,
            said.rewardScale
        );
        return isGranted ? ExecuteResult.Success : ExecuteResult.Retry;
    }

    public static async Task<ExecuteResult> CampaignDeath(
        QueueItem item,
        CampaignRecordDeathPayload said,
        CancellationToken ct
    )
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        RunRecordDeathV3Response answer = await BackendClients.Campaign.RecordDeathAsync(
            new()
            {
                runId = said.runId,
                route = said.route,
                rewardStageOrder = said.rewardStageOrder,
                stageTotalFloors = said.stageTotalFloors,
                clearedFloors = said.clearedFloors,
                rewardMultiplier = said.rewardMultiplier,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        if (!answer.ok)
            return Refuse(item, said.runId, answer.error);
        await TakeDeath(item, said.runId, answer, asked, ct);
        if (answer.rewardClaimed)
            return ExecuteResult.Success;
        bool isGranted = await DeathReward.Grant(
            said.runId,
            said.rewardStageOrder,
            said.clearedFloors,
            said.stageTotalFloors,
            said.rewardMultiplier,
            said.rewardScale
        );
        return isGranted ? ExecuteResult.Success : ExecuteResult.Retry;
    }

    public static async Task<ExecuteResult> ConfirmClear(
        QueueItem item,
        RunConfirmClearPayload said,
        CancellationToken ct
    )
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        if (RouteInKey.Read(item.idempotencyKey) is { } route)
            return await ConfirmRoute(item, route, said.runId, RouteInKey.ReadMeasured(item.idempotencyKey), ct);
        int question = CampaignProgressService.CountQuestion();
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        RunConfirmClearResponse answer = await ClearClaim.Ask(said, ct);
        bool wasKnown = answer.idempotent;
        RunKeepClearResponse? kept = await Keep(said.runId, answer.error, null, ct);
        if (kept is not null)
        {
            if (!kept.ok)
                return Refuse(item, said.runId, kept.error);
            answer = await ClearClaim.Ask(said, ct);
        }
        if (!answer.ok)
            return Refuse(item, said.runId, answer.error);
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
        ShopManager.Instance.Members.FollowClear(
            new() { chapterId = StageManager.FirstChapterId, stageIndex = said.clearedStageIndex }
        );
        if (answer.grantedClearRewards is { Count: > 0 })
            Purse.SyncBalancesAsync(silent: true).Watch("reading the purse");
        if (!said.useV2)
            return ExecuteResult.Success;
        TakeStarSeeds(item, answer.rewardClaimed, answer.starSeedBalanceAfter, isRepeated: false, asked);
        TakeEquipment(answer);
        CampaignProgressService.ApplyAuthoritativeProgress(answer.campaignProgress, saveImmediately: true, question);
        Verdicts.Tell(
            said.runId,
            await IsOthers(wasKnown, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, answer.rewardClaimed ? Math.Max(0, answer.grantedStarSeed) : null, ForFirstClear(answer))
        );
        return ExecuteResult.Success;
    }

    /// <summary>
    /// The server will never count this end of a run. Whoever waits for its word hears that, and what this device had
    /// counted is read anew.
    /// </summary>
    public static void Disown(string runId, string error)
    {
        Verdicts.Tell(runId, new(error));
        Recover().Watch("reading what counts");

        static async Task Recover()
        {
            ServerSnapshot.Apply(await ServerSnapshot.FetchAsync(), appliesHighest: true, owner: null);
            await Purse.SyncBalancesAsync(silent: true);
        }
    }

    /// <summary>
    /// Tells the end of a run in a stage of the campaign. The answer also tells which stages are open now.
    /// </summary>
    static async Task<ExecuteResult> ConfirmRoute(
        QueueItem item,
        CampaignStageRoute route,
        string runId,
        CampaignStageClearMetrics measured,
        CancellationToken ct
    )
    {
        CampaignConfirmClearResponse answer = await CampaignProgressService.ConfirmClearAsync(
            runId,
            route,
            ct,
            measured
        );
        bool wasKnown = answer.idempotent;
        RunKeepClearResponse? kept = await Keep(runId, answer.error, measured, ct);
        if (kept is not null)
        {
            if (!kept.ok)
                return Refuse(item, runId, kept.error);
            answer = await CampaignProgressService.ConfirmClearAsync(runId, route, ct, measured);
        }
        if (!answer.ok)
            return Refuse(item, runId, answer.error);
        ShopManager.Instance.Members.FollowClear(route);
        if (answer.serverRewardClaimed)
            Purse.SyncBalancesAsync(silent: true).Watch("reading the purse");
        Verdicts.Tell(
            runId,
            await IsOthers(wasKnown, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, ForFirstClear: answer.serverRewardClaimed ? null : [])
        );
        return ExecuteResult.Success;
    }

    /// <summary>
    /// Keeps a victory that the player has seen here, although he has fallen in the same run on another machine. So the
    /// next stage stays open, where he may have won since. Null when there is nothing to keep.
    /// </summary>
    static async Task<RunKeepClearResponse?> Keep(
        string runId,
        string error,
        CampaignStageClearMetrics? measured,
        CancellationToken ct
    ) =>
        error == RunVerdict.AlreadyDefeated && Verdicts.UnderCover != runId
            ? await Runs.KeepRunClearAsync(new() { runId = runId, metrics = measured }, ct)
            : null;

    static void TakeEquipment(RunConfirmClearResponse answer)
    {
        if (EquipmentService.ApplyAuthoritativeSnapshot(answer.equipmentState) is not { } pieces)
            return;
        if (
            EquipmentManager.Instance.ApplyServerList(pieces, collectNewInstanceIds: answer.firstClearRewardGranted) is
            { Count: > 0 } won
        )
            SaveLoadDataManager.Instance.MarkPendingEquipmentInventoryPins(won);
    }

    static async Task TakeDeath(
        QueueItem item,
        string runId,
        RunRecordDeathV3Response answer,
        RewardSettlement.ReadTicket asked,
        CancellationToken ct
    )
    {
        // A repeated answer tells the count as it was at the first one, and the hero may have fallen again since.
        if (!answer.idempotent)
            SaveLoadDataManager.Instance.Server.deathCount = Math.Max(0, answer.deathCount);
        TakeStarSeeds(item, answer.rewardClaimed, answer.starSeedBalanceAfter, answer.idempotent, asked);
        Verdicts.Tell(
            runId,
            await IsOthers(answer.rewardClaimed && answer.rewardIdempotent, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, answer.rewardClaimed ? Math.Max(0, answer.grantedStarSeed) : null)
        );
    }

    /// <summary>
    /// Whether another device has told the server of this end. Then that one has sent a save, too; otherwise only the
    /// answer to this device was lost.
    /// </summary>
    static async Task<bool> IsOthers(bool isKnown, CancellationToken ct) =>
        isKnown
        && BackendEndpoints.IsElsewhere
        && (await BackendClient.Ask(Runs.GetSnapshotAsync(ct))).Granted is { json.Length: > 0 };

    /// <param name="isRepeated">The answer tells of an earlier time.</param>
    static void TakeStarSeeds(
        QueueItem item,
        bool isClaimed,
        int balance,
        bool isRepeated,
        RewardSettlement.ReadTicket asked
    )
    {
        UntoldChanges.MarkTold(item);
        // The balance of an earlier time is old; the purse then asks for the one of now.
        bool tellsBalance = isClaimed && balance >= 0;
        if (isRepeated || tellsBalance)
            Purse.ApplyWalletBalancesResponse(
                new()
                {
                    ok = true,
                    idempotent = isRepeated,
                    entries = [new() { currency = "StarSeed", amount = balance }],
                },
                asked
            );
    }

    static List<RewardPopup.RewardItemData> ForFirstClear(RunConfirmClearResponse answer) =>
        [
            .. (answer.grantedClearRewards ?? []).Select(static reward => new RewardPopup.RewardItemData(
                ItemManager.CanonicalToItemIDType(reward.itemType),
                reward.amount
            )),
            .. (answer.firstClearRewardGranted ? answer.grantedFirstClearRewards ?? [] : [])
                .Where(static piece => piece.itemId > 0)
                .Select(static piece => new RewardPopup.RewardItemData((ItemIDType)piece.itemId, 1)),
        ];

    static ExecuteResult Refuse(QueueItem item, string runId, string error)
    {
        if (RunVerdict.MayPass(error))
            return ExecuteResult.Retry;
        Log.Warning($"[DurableOutboundQueue] the end of run {UidSuffix(runId)} is refused: {error}");
        // All other items about this clear would be refused too.
        RemoveWhere(item.uid, other =>
            other.type is QueueItemType.RunRecordClear or QueueItemType.ProgressRecordChapterClear
            && RunCalls.RunOf(other) == runId
        );
        Disown(runId, error);
        return ExecuteResult.Success;
    }
}
