using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the gift that lies beside the memberships each day, also for those who have none.</summary>
sealed class GemGiftMessage : ClaimMessage<MembershipClaimStarGemPayload>
{
    public static string KeyOf(string day) => "claim_stargem:" + day;

    /// <inheritdoc cref="PendingClaims.Take"/>
    public static Task<bool> Leave(string? uid, string day, int gems, int tickets)
    {
        if (day.Length == 0 || gems < 1)
            return Refused;
        List<QuestRewardEntryFb> rewards = DailySupply.Shown(gems, tickets);
        return Claims.Take(
            uid,
            QueueItemType.MembershipClaimStarGem,
            KeyOf(day),
            rewards,
            new MembershipClaimStarGemPayload { previewRewards = rewards }
        );
    }

    public static ReconcileOutcome Settle(QueueItem item, MembershipClaimDailyStarGemResponse answer, ReadTicket asked)
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        List<Entry> told = DailyGemGift.CountsOf(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        return Finish(item, outcome, Payment(item, outcome, told, asked) + ShopManager.Instance.Gems.ReadAgain);
    }

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        MembershipClaimStarGemPayload said,
        CancellationToken ct
    )
    {
        (MembershipClaimDailyStarGemResponse answer, ReadTicket asked) = await Hear(
            FirebaseMembershipBackendClient.Instance.ClaimDailyStarGemAsync(
                new() { idempotencyKey = item.idempotencyKey },
                ct
            )
        );
        return ResultOf(Settle(item, answer, asked));
    }

    protected override void Reread(QueueItem item) => Try(static () => ShopManager.Instance.Gems.Read());
}
