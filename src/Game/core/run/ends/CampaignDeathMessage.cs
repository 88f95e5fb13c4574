/*
 * Reports a lost campaign run from the outbound queue and settles its star seeds. Send records the
 * boss kill, asks the server to count the death, and hands an accepted answer to TakeDeath, which
 * tells the result screen. If the server hasn't paid, DeathReward.Grant is asked to, and its
 * result decides whether the item is done.
 */
using OutGame.Backend;
using static RunEndAnswers;
using Payload = OutGame.Backend.DurableOutboundQueue.CampaignRecordDeathPayload;

/// <summary>Tells the server that a run in a stage of the campaign was lost, which pays by its order there.</summary>
sealed class CampaignDeathMessage : MessageWith<Payload>
{
    /// <summary>
    /// RunEndMessages leaves this item only when star seeds are claimed, so there is no claimReward
    /// to check as in DeathMessage.
    /// </summary>
    public override (string What, int Amount)? ChangeOf(QueueItem item) => (UntoldChanges.Seeds, 0);

    public override string? RunOf(QueueItem item) => item.Payload<Payload>()?.runId;

    public override Task Undo(QueueItem item)
    {
        Disown(RunOf(item) ?? "", item.lastError);
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        await StageBossKillService.RecordBeforeSettlementAsync(said.runId, said.bossDefeated, ct);
        (RunRecordDeathV3Response answer, ReadTicket asked) = await Hear(
            BackendClients.Campaign.RecordDeathAsync(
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
            )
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
        // A failed grant asks for another Send, which starts again from the boss kill with the
        // item's idempotencyKey.
        return isGranted ? ExecuteResult.Success : ExecuteResult.Retry;
    }
}
