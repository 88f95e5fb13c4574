using OutGame.Backend;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the supply that lies beside the packages each day, also for those who buy none.</summary>
sealed class TicketGiftMessage : ClaimMessage<SweepTicketPackageDailySupplyPayload, SweepTicketEconomyMutationResponse>
{
    public static string KeyOf(string day) => "claim:sweepPackageDaily:" + day;

    public static QueueItem Of(string? uid, string day, int gems, int tickets) =>
        QueueItem.Of(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            KeyOf(day),
            new SweepTicketPackageDailySupplyPayload { previewRewards = DailySupply.Shown(gems, tickets) }
        );

    public override ReconcileOutcome Settle(QueueItem item, SweepTicketEconomyMutationResponse answer, ReadTicket asked)
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        List<Entry> told = DailySupply.From(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        Action pay = Payment(item, outcome, told, asked);
        return Finish(item, outcome, pay + (() => ShopManager.Instance.Tickets.Count(answer)));
    }

    protected override Task<SweepTicketEconomyMutationResponse> Ask(
        QueueItem item,
        SweepTicketPackageDailySupplyPayload said,
        CancellationToken ct
    ) => BackendClients.SweepTicket.ClaimPackageDailySupplyAsync(item.idempotencyKey, ct);

    protected override void Reread(QueueItem item) => ShopManager.Instance.Tickets.Forget();
}
