using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Tells the server how a run has ended. The answer says whether that end counts and what it pays; the result screen
/// may be waiting for it at <see cref="RunVerdicts"/>.
/// </summary>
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
    /// Called when the server will never count this end of a run. Tells that to the result screen, and replaces what
    /// this device had counted by what the server knows.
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
    /// Tells the server that a stage of the campaign was cleared. Its answer also says which stages are open now.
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
    /// If the player has lost the same run on another machine, the server refuses the victory that he has seen here.
    /// This asks it to count the victory all the same, because he may already have played on in the next stage. Null if
    /// that isn't the reason of the refusal, or if the result screen is still waiting for the answer.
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
        // A repeated answer tells an old count, and the hero may have died again since.
        if (!answer.idempotent)
            SaveLoadDataManager.Instance.Server.deathCount = answer.deathCount;
        TakeStarSeeds(item, answer.rewardClaimed, answer.starSeedBalanceAfter, answer.idempotent, asked);
        Verdicts.Tell(
            runId,
            await IsOthers(answer.rewardClaimed && answer.rewardIdempotent, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, answer.rewardClaimed ? Math.Max(0, answer.grantedStarSeed) : null)
        );
    }

    /// <summary>
    /// Whether the server knew of this end from another device. If it did, that device has also sent a copy of its
    /// save. Without one, this device has told it before, and only the answer was lost.
    /// </summary>
    /// <param name="isKnown">The server has already known of this end.</param>
    static async Task<bool> IsOthers(bool isKnown, CancellationToken ct) =>
        isKnown
        && BackendEndpoints.IsElsewhere
        && (await BackendClient.Ask(Runs.GetSnapshotAsync(ct))).Granted is { json.Length: > 0 };

    /// <param name="isRepeated">The server has only repeated an earlier answer, so its balance may be old.</param>
    static void TakeStarSeeds(
        QueueItem item,
        bool isClaimed,
        int balance,
        bool isRepeated,
        RewardSettlement.ReadTicket asked
    )
    {
        UntoldChanges.MarkTold(item);
        // The purse asks for the balance itself when it gets a repeated answer.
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

    /// <summary>
    /// The server doesn't count this end. Unless that may change, this item and all others of the clear are done.
    /// </summary>
    static ExecuteResult Refuse(QueueItem item, string runId, string error)
    {
        if (RunVerdict.MayPass(error))
            return ExecuteResult.Retry;
        Log.Warning($"[DurableOutboundQueue] the end of run {UidSuffix(runId)} is refused: {error}");
        // The server would refuse these as well.
        RemoveWhere(item.uid, other =>
            other.type is QueueItemType.RunRecordClear or QueueItemType.ProgressRecordChapterClear
            && RunCalls.RunOf(other) == runId
        );
        Disown(runId, error);
        return ExecuteResult.Success;
    }
}
