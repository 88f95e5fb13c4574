using OutGame.Backend;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the gift that lies beside the memberships each day, also for those who have none.</summary>
sealed class GemGiftMessage : ClaimMessage<MembershipClaimStarGemPayload, MembershipClaimDailyStarGemResponse>
{
    public static string KeyOf(string day) => "claim_stargem:" + day;

    public static QueueItem Of(string? uid, string day, int gems, int tickets) =>
        QueueItem.Of(
            uid,
            QueueItemType.MembershipClaimStarGem,
            KeyOf(day),
            new MembershipClaimStarGemPayload { previewRewards = DailySupply.Shown(gems, tickets) }
        );

    public override ReconcileOutcome Settle(
        QueueItem item,
        MembershipClaimDailyStarGemResponse answer,
        ReadTicket asked
    )
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        List<Entry> told = DailyGemGift.CountsOf(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        return Finish(item, outcome, Payment(item, outcome, told, asked) + ShopManager.Instance.Gems.ReadAgain);
    }

    protected override Task<MembershipClaimDailyStarGemResponse> Ask(
        QueueItem item,
        MembershipClaimStarGemPayload said,
        CancellationToken ct
    ) => BackendClients.Membership.ClaimDailyStarGemAsync(new() { idempotencyKey = item.idempotencyKey }, ct);

    protected override void Reread(QueueItem item) => ShopManager.Instance.Gems.Forget();
}
