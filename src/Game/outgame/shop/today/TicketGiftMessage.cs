using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the supply that lies beside the packages each day, also for those who buy none.</summary>
sealed class TicketGiftMessage : ClaimMessage<SweepTicketPackageDailySupplyPayload>
{
    public static string KeyOf(string day) => "claim:sweepPackageDaily:" + day;

    /// <inheritdoc cref="PendingClaims.Take"/>
    public static Task<bool> Leave(string? uid, string day, int gems, int tickets)
    {
        if (day.Length == 0 || gems < 1 || tickets < 1)
            return Refused;
        List<QuestRewardEntryFb> rewards = DailySupply.Shown(gems, tickets);
        return Claims.Take(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            KeyOf(day),
            rewards,
            new SweepTicketPackageDailySupplyPayload { previewRewards = rewards }
        );
    }

    public static ReconcileOutcome Settle(QueueItem item, SweepTicketEconomyMutationResponse answer, ReadTicket asked)
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        List<Entry> told = DailySupply.From(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        Action pay = Payment(item, outcome, told, asked);
        return Finish(item, outcome, pay + (() => ShopManager.Instance.Tickets.Count(answer)));
    }

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        SweepTicketPackageDailySupplyPayload said,
        CancellationToken ct
    )
    {
        (SweepTicketEconomyMutationResponse answer, ReadTicket asked) = await Hear(
            FirebaseSweepTicketEconomyBackendClient.Instance.ClaimPackageDailySupplyAsync(item.idempotencyKey, ct)
        );
        return ResultOf(Settle(item, answer, asked));
    }

    protected override void Reread(QueueItem item) => Try(static () => ShopManager.Instance.Tickets.Read());
}
