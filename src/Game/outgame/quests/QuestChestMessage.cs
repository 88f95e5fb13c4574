using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Opens the chest of a day whose quests are done.</summary>
sealed class QuestChestMessage : QuestClaim<QuestClaimMilestonePayload, QuestClaimMilestoneResponse>
{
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
            new QuestClaimMilestonePayload
            {
                dailyId = dailyId,
                previewRewards = rewards ?? [],
                progressEntries = progress ?? [],
            }
        );

    public override ReconcileOutcome Settle(QueueItem item, QuestClaimMilestoneResponse answer, ReadTicket asked) =>
        Finish(
            item,
            answer.claimResult switch
            {
                "" => OutcomeOf(answer.ok, isRepeated: false),
                "claimed" => ReconcileOutcome.Committed,
                "duplicate_same_key" or "already_claimed_other" => ReconcileOutcome.AlreadyDone,
                _ => ReconcileOutcome.Rejected,
            },
            answer.rewards,
            // A repeated answer may be older than everything that is known, and so is the default ticket.
            answer.idempotent
                ? default
                : asked,
            static quests => quests.MarkMilestoneAsClaimed()
        );

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        QuestClaimMilestonePayload said,
        CancellationToken ct
    ) => WaitingQuestClaims.IsBehindAnother(item) ? ExecuteResult.NotSent : await base.Send(item, said, ct);

    protected override Task<QuestClaimMilestoneResponse> Ask(
        QueueItem item,
        QuestClaimMilestonePayload said,
        CancellationToken ct
    ) =>
        BackendClients.Quest.ClaimMilestoneAsync(
            new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
            ct
        );

    protected override ClaimReport ReportOf(QuestClaimMilestonePayload said, QuestClaimMilestoneResponse answer) =>
        new(RtRewardSource.DailyQuest, "milestone:" + said.dailyId, From(answer.rewards));

    protected override void PutOn(QuestDay day, QuestClaimMilestonePayload said) => day.PromiseMilestone();
}
