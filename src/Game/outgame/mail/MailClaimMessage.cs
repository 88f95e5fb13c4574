/*
 * Carries the claim of one letter through the queue. Of builds the item, Ask sends it, and Settle
 * turns the answer into a verdict and gives Finish the rewards and the way to renew the letters.
 * Whether the inbox is fetched again at once or only dropped from the cache depends on that
 * verdict.
 */
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.MailClaimSinglePayload;

/// <summary>Claims the gifts in a letter.</summary>
sealed class MailClaimMessage : ClaimMessage<Payload, MailClaimResponse>
{
    /// <summary>
    /// The key depends on the letter's id alone, so MailClaims can look for a waiting claim of the
    /// same letter.
    /// </summary>
    public static string KeyOf(string mailId) => "claim:mailSingle:" + mailId;

    public static QueueItem Of(string? uid, string mailId, List<QuestRewardEntryFb>? shown) =>
        QueueItem.Of(
            uid,
            QueueItemType.MailClaimSingle,
            KeyOf(mailId),
            new Payload { mailId = mailId, previewRewards = shown ?? [] }
        );

    public override ClaimVerdict Settle(QueueItem item, MailClaimResponse answer, ReadTicket asked)
    {
        ClaimVerdict verdict = VerdictOf(answer.ok, answer.idempotent);
        return Finish(item, verdict, From(answer.rewards), asked, ReadLetters);

        void ReadLetters()
        {
            // After a refusal the letters are fetched at once; otherwise dropping the cached list
            // is enough.
            if (verdict == ClaimVerdict.Rejected)
                ReadInbox();
            else
                MailService.InvalidateInboxCachePublic();
        }
    }

    /// <summary>
    /// The key comes from the queued item, so sending that item again repeats the same key.
    /// </summary>
    protected override Task<MailClaimResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Mail.ClaimMailAsync(new() { mailId = said.mailId, idempotencyKey = item.idempotencyKey }, ct);

    protected override ClaimReport ReportOf(Payload said, MailClaimResponse answer) =>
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
                // Told even when the fetch has failed.
                Claims.Tell();
            }
        });
}
