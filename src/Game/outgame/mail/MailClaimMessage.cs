using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the gifts in a letter.</summary>
sealed class MailClaimMessage : ClaimMessage<MailClaimSinglePayload, MailClaimResponse>
{
    public static string KeyOf(string mailId) => "claim:mailSingle:" + mailId;

    public static QueueItem Of(string? uid, string mailId, List<QuestRewardEntryFb>? shown) =>
        QueueItem.Of(
            uid,
            QueueItemType.MailClaimSingle,
            KeyOf(mailId),
            new MailClaimSinglePayload { mailId = mailId, previewRewards = shown ?? [] }
        );

    public override ReconcileOutcome Settle(QueueItem item, MailClaimResponse answer, ReadTicket asked)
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

    protected override Task<MailClaimResponse> Ask(QueueItem item, MailClaimSinglePayload said, CancellationToken ct) =>
        BackendClients.Mail.ClaimMailAsync(new() { mailId = said.mailId, idempotencyKey = item.idempotencyKey }, ct);

    protected override ClaimReport ReportOf(MailClaimSinglePayload said, MailClaimResponse answer) =>
        new(RtRewardSource.Mail, said.mailId, From(answer.rewards));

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
                Claims.Tell();
            }
        });
}
