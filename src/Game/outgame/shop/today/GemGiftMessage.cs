/*
 * Carries the daily star gem claim through the queue: Of builds the item, Ask sends it, and Settle
 * turns the answer into a verdict and new balances.
 */
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.MembershipClaimStarGemPayload;

/// <summary>Claims the gift that lies beside the memberships each day, also for those who have none.</summary>
sealed class GemGiftMessage : ClaimMessage<Payload, MembershipClaimDailyStarGemResponse>
{
    /// <summary>
    /// DailyGemGift.Claim sends this key too, so both ways must keep sharing it.
    /// </summary>
    public static string KeyOf(string day) => "claim_stargem:" + day;

    /// <summary>
    /// The amounts only fill the preview; Ask sends nothing but the key.
    /// </summary>
    public static QueueItem Of(string? uid, string day, int gems, int tickets) =>
        QueueItem.Of(
            uid,
            QueueItemType.MembershipClaimStarGem,
            KeyOf(day),
            new Payload { previewRewards = DailySupply.Shown(gems, tickets) }
        );

    /// <summary>
    /// A balance of 0 gems becomes -1, for untold, while 0 tickets stay 0.
    /// </summary>
    public override ClaimVerdict Settle(QueueItem item, MembershipClaimDailyStarGemResponse answer, ReadTicket asked) =>
        Finish(
            item,
            VerdictOf(answer.ok, answer.idempotent),
            DailyGemGift.CountsOf(answer.newStarGemBalance, answer.newAccelerationTicketBalance),
            asked,
            ShopManager.Instance.Gems.ReadAgain
        );

    protected override Task<MembershipClaimDailyStarGemResponse> Ask(
        QueueItem item,
        Payload said,
        CancellationToken ct
    ) => BackendClients.Membership.ClaimDailyStarGemAsync(new() { idempotencyKey = item.idempotencyKey }, ct);

    protected override void Reread(QueueItem item) => ShopManager.Instance.Gems.Forget();
}
