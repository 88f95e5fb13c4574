/*
 * Carries the claim for a day's chest through the outbound queue. Of packs the day, the previewed
 * rewards and the progress into an item; Send holds that item back while another claim is ahead of
 * it, and Ask posts it. Settle turns the answer into a verdict and passes on how to mark the
 * milestone as claimed.
 */
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.QuestClaimMilestonePayload;

/// <summary>Opens the chest of a day whose quests are done.</summary>
sealed class QuestChestMessage : QuestClaim<Payload, QuestClaimMilestoneResponse>
{
    /// <summary>
    /// The day is part of the key, so the chests of two days are separate claims.
    /// </summary>
    public static string KeyOf(string dailyId) => "claim:questMilestone:" + dailyId;

    /// <inheritdoc cref="QuestMessage.Of"/>
    public static QueueItem Of(
        string? uid,
        string dailyId,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        QueueItem.Of(
            uid,
            QueueItemType.QuestClaimMilestone,
            KeyOf(dailyId),
            new Payload
            {
                dailyId = dailyId,
                previewRewards = rewards ?? [],
                progressEntries = progress ?? [],
            }
        );

    /// <summary>
    /// An empty claimResult leaves the verdict to ok. An unknown word is a rejection, even if ok is
    /// true.
    /// </summary>
    public override ClaimVerdict Settle(QueueItem item, QuestClaimMilestoneResponse answer, ReadTicket asked) =>
        Finish(
            item,
            answer.claimResult switch
            {
                "" => VerdictOf(answer.ok, isRepeated: false),
                "claimed" => ClaimVerdict.Committed,
                "duplicate_same_key" or "already_claimed_other" => ClaimVerdict.AlreadyDone,
                _ => ClaimVerdict.Rejected,
            },
            answer.rewards,
            // A repeated answer may be older than everything that is known, and so is the default ticket.
            answer.idempotent
                ? default
                : asked,
            static quests => quests.MarkMilestoneAsClaimed()
        );

    /// <summary>
    /// Returns before the base method is called, so no request goes out while another claim is
    /// ahead.
    /// </summary>
    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct) =>
        WaitingQuestClaims.IsBehindAnother(item) ? ExecuteResult.NotSent : await base.Send(item, said, ct);

    /// <summary>
    /// The key is the one stored in the item, so sending the item again repeats the same claim.
    /// </summary>
    protected override Task<QuestClaimMilestoneResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Quest.ClaimMilestoneAsync(
            new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
            ct
        );

    /// <summary>
    /// Reports what the answer paid, not the preview stored in the payload.
    /// </summary>
    protected override ClaimReport ReportOf(Payload said, QuestClaimMilestoneResponse answer) =>
        new(RtRewardSource.DailyQuest, "milestone:" + said.dailyId, From(answer.rewards));

    protected override void PutOn(QuestDay day, Payload said) => day.PromiseMilestone();
}
