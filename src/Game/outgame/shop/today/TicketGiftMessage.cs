/*
 * Builds, sends and settles the claim of a day's gems and tickets: Of makes the queue item, Ask
 * sends that item's key to the server, and Settle turns the answer into a verdict and new
 * balances.
 */
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.SweepTicketPackageDailySupplyPayload;

/// <summary>Claims the supply that lies beside the packages each day, also for those who buy none.</summary>
sealed class TicketGiftMessage : ClaimMessage<Payload, SweepTicketEconomyMutationResponse>
{
    /// <summary>
    /// The same day gives the same key, so a second claim for that day names the same one.
    /// </summary>
    public static string KeyOf(string day) => "claim:sweepPackageDaily:" + day;

    public static QueueItem Of(string? uid, string day, int gems, int tickets) =>
        QueueItem.Of(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            KeyOf(day),
            new Payload { previewRewards = DailySupply.Shown(gems, tickets) }
        );

    /// <summary>
    /// Settles with the balances in the answer; the amounts given to Of only fill the payload's
    /// preview.
    /// </summary>
    public override ClaimVerdict Settle(QueueItem item, SweepTicketEconomyMutationResponse answer, ReadTicket asked) =>
        Finish(
            item,
            VerdictOf(answer.ok, answer.idempotent),
            DailySupply.From(answer.newStarGemBalance, answer.newAccelerationTicketBalance),
            asked,
            () => ShopManager.Instance.Tickets.Count(answer)
        );

    protected override Task<SweepTicketEconomyMutationResponse> Ask(
        QueueItem item,
        Payload said,
        CancellationToken ct
    ) => BackendClients.SweepTicket.ClaimPackageDailySupplyAsync(item.idempotencyKey, ct);

    protected override void Reread(QueueItem item) => ShopManager.Instance.Tickets.Forget();
}
