/*
 * Reports a lost run that is known by its stage index. Send works like that of
 * CampaignDeathMessage, but the item may also come from RunEndMessages.GiveUp, which claims no
 * reward; then the death is only counted and DeathReward is left out.
 */
using OutGame.Backend;
using static RunEndAnswers;
using Payload = OutGame.Backend.DurableOutboundQueue.RunRecordDeathPayload;

/// <summary>Tells the server that a run was lost.</summary>
sealed class DeathMessage : MessageWith<Payload>
{
    /// <summary>
    /// Items without claimReward hold no untold star seeds.
    /// </summary>
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<Payload>() is { claimReward: true } ? (UntoldChanges.Seeds, 0) : null;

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
            BackendClients.Save.RecordDeathAsync(
                said.runId,
                item.idempotencyKey,
                said.claimReward,
                said.stageIndex,
                said.clearedFloors,
                said.rewardMultiplier,
                ct
            )
        );
        if (!answer.ok)
            return Refuse(item, said.runId, answer.error);
        await TakeDeath(item, said.runId, answer, asked, ct);
        // Ends here if nothing was claimed or the server has paid; going on would grant the seeds
        // a second time.
        if (!said.claimReward || answer.rewardClaimed)
            return ExecuteResult.Success;
        // The grant takes the stage's order, which starts at 1, so stageIndex 0 is passed as 1.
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
}
