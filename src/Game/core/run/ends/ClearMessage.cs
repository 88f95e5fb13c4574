/*
 * Settles a won run with the server and brings the answer into the game. Send records the boss
 * kill, then takes one of two ways: ConfirmRoute for a campaign stage, or ClearClaim for a stage
 * known by its index. Both may ask through Keep that a victory counts after a defeat elsewhere,
 * and then claim a second time. An accepted answer updates shop membership and purse, and usually
 * ends with a verdict for the result screen; a refused one goes to Refuse.
 */
using Engine;
using OutGame.Backend;
using static RunEndAnswers;
using Payload = OutGame.Backend.DurableOutboundQueue.RunConfirmClearPayload;

/// <summary>Tells the server that a stage was cleared. That opens the next one.</summary>
sealed class ClearMessage : MessageWith<Payload>
{
    public override bool OpensStage => true;

    static ISaveBackendClient Runs => BackendClients.Save;
    static RunVerdicts Verdicts => Game.Own<RunVerdicts>();

    /// <summary>
    /// Without claimReward, or without a readable payload, no star seeds are waiting to be told.
    /// </summary>
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<Payload>() is { claimReward: true } ? (UntoldChanges.Seeds, 0) : null;

    public override string? RunOf(QueueItem item) => item.Payload<Payload>()?.runId;

    public override Task Undo(QueueItem item)
    {
        // An unreadable payload gives an empty run id, but Disown still reads the server's state
        // again.
        Disown(RunOf(item) ?? "", item.lastError);
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        // This is awaited before the clear is claimed, so the kill is reported ahead of the
        // settlement; if it throws, the clear isn't sent in this attempt.
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        if (RouteInKey.StageOf(said.route, item.idempotencyKey) is { } route)
        {
            CampaignStageClearMetrics measured = RouteInKey.MeasuredOf(said.metrics, item.idempotencyKey);
            return await ConfirmRoute(item, route, said.runId, measured, ct);
        }
        (RunConfirmClearResponse answer, ReadTicket asked) = await Hear(ClearClaim.Ask(said, ct));
        // Taken from the first answer, because the second claim below replaces it. IsOthers has to
        // judge what the server knew before this Send changed anything.
        bool wasKnown = answer.idempotent;
        RunKeepClearResponse? kept = await Keep(said.runId, answer.error, null, ct);
        if (kept is not null)
        {
            // Refuse decides by the error: one that may pass puts the item off, any other drops
            // the run's remaining clear messages and disowns the end.
            if (!kept.ok)
                return Refuse(item, said.runId, kept.error);
            // Keeping the victory only makes the server accept it. The claim has to be repeated to
            // get the progress and rewards.
            answer = await ClearClaim.Ask(said, ct);
        }
        if (!answer.ok)
            return Refuse(item, said.runId, answer.error);
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
        ShopManager.Instance.Members.FollowClear(
            new() { chapterId = StageManager.FirstChapterId, stageIndex = said.clearedStageIndex }
        );
        if (answer.grantedClearRewards is { Count: > 0 })
            UserCurrencyManager.Instance.Currencies.Read().Watch("reading the purse");
        // This goes by the payload, not by the function that answered: with useV2 set, an answer
        // from the older function goes through the steps below too.
        if (!said.useV2)
            return ExecuteResult.Success;
        // The balance is taken only if the reward was claimed and the balance isn't negative, but
        // the item is marked as told either way.
        TakeStarSeeds(item, answer.rewardClaimed, answer.starSeedBalanceAfter, isRepeated: false, asked);
        TakeEquipment(answer);
        CampaignProgressService.Take(answer.campaignProgress, asked, saveImmediately: true);
        // An unclaimed reward gives null seeds, while a claimed one gives at least 0: a
        // grantedStarSeed of -5 becomes 0.
        Verdicts.Tell(
            said.runId,
            await IsOthers(wasKnown, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, answer.rewardClaimed ? Math.Max(0, answer.grantedStarSeed) : null, ForFirstClear(answer))
        );
        return ExecuteResult.Success;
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
        CampaignConfirmClearResponse answer = await CampaignRuns.ConfirmClear(runId, route, measured, ct);
        bool wasKnown = answer.idempotent;
        RunKeepClearResponse? kept = await Keep(runId, answer.error, measured, ct);
        if (kept is not null)
        {
            if (!kept.ok)
                return Refuse(item, runId, kept.error);
            answer = await CampaignRuns.ConfirmClear(runId, route, measured, ct);
        }
        if (!answer.ok)
            return Refuse(item, runId, answer.error);
        ShopManager.Instance.Members.FollowClear(route);
        // No balance is taken from this answer, so the purse is read anew.
        if (answer.serverRewardClaimed)
            UserCurrencyManager.Instance.Currencies.Read().Watch("reading the purse");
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
        // Without a snapshot to apply, the equipment on this device stays as it is.
        if (EquipmentService.ApplyAuthoritativeSnapshot(answer.equipmentState) is not { } pieces)
            return;
        if (
            EquipmentManager.Instance.ApplyServerList(pieces, collectNewInstanceIds: answer.firstClearRewardGranted) is
            { Count: > 0 } won
        )
            SaveLoadDataManager.Instance.MarkPendingEquipmentInventoryPins(won);
    }

    /// <summary>
    /// Lists the clear rewards with their amounts, then the first-clear pieces as one each. Two
    /// rewards and pieces with ids 0 and 7 give three entries, or two if firstClearRewardGranted is
    /// false. Missing lists count as empty.
    /// </summary>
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
}
