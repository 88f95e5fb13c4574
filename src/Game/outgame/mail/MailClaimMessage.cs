using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the gifts in a letter.</summary>
sealed class MailClaimMessage : ClaimMessage<MailClaimSinglePayload>
{
    public static string KeyOf(string mailId) => "claim:mailSingle:" + mailId;

    /// <inheritdoc cref="PendingClaims.Take"/>
    public static Task<bool> Leave(string? uid, string mailId, List<QuestRewardEntryFb>? shown) =>
        mailId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.MailClaimSingle,
                KeyOf(mailId),
                shown,
                new MailClaimSinglePayload { mailId = mailId, previewRewards = shown ?? [] }
            );

    public static ReconcileOutcome Settle(QueueItem item, MailClaimResponse answer, ReadTicket asked)
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        Action pay = Payment(item, outcome, From(answer.rewards), asked);
        return Finish(item, outcome, Write);

        void Write()
        {
            pay();
            if (outcome == ReconcileOutcome.Rejected)
                ReadInbox();
            else
                MailService.InvalidateInboxCachePublic();
        }
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, MailClaimSinglePayload said, CancellationToken ct)
    {
        (MailClaimResponse answer, ReadTicket asked) = await Hear(
            FirebaseMailBackendClient.Instance.ClaimMailAsync(
                new() { mailId = said.mailId, idempotencyKey = item.idempotencyKey },
                ct
            )
        );
        return Report(
            Settle(item, answer, asked),
            item,
            RtRewardSource.Mail,
            said.mailId,
            answer.rewards.Select(static reward => (reward.itemId, reward.count))
        );
    }

    protected override void Reread(QueueItem item) => ReadInbox();

    static void ReadInbox() =>
        Try(static async () =>
        {
            MailService.InvalidateInboxCachePublic();
            try
            {
                await MailService.GetInboxAsync(forceRefresh: true);
            }
            finally
            {
                NotifyChanged();
            }
        });
}
