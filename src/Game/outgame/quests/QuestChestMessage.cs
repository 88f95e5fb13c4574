using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Opens the chest of a day whose quests are done.</summary>
sealed class QuestChestMessage : QuestClaim<QuestClaimMilestonePayload>
{
    public static string KeyOf(string dailyId) => "claim:questMilestone:" + dailyId;

    /// <inheritdoc cref="QuestMessage.Leave"/>
    public static Task<bool> Leave(
        string? uid,
        string dailyId,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        dailyId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimMilestone,
                KeyOf(dailyId),
                rewards,
                new QuestClaimMilestonePayload
                {
                    dailyId = dailyId,
                    previewRewards = rewards ?? [],
                    progressEntries = progress ?? [],
                }
            );

    public static ReconcileOutcome Settle(QueueItem item, QuestClaimMilestoneResponse answer, ReadTicket asked) =>
        QuestAnswers.Finish(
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
    )
    {
        if (WaitingQuestClaims.IsBehindAnother(item))
            return ExecuteResult.NotSent;
        (QuestClaimMilestoneResponse answer, ReadTicket asked) = await Hear(
            BackendClients.Quest.ClaimMilestoneAsync(
                new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
                ct
            )
        );
        return Report(
            Settle(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            "milestone:" + said.dailyId,
            QuestAnswers.Pairs(answer.rewards)
        );
    }

    protected override void PutOn(QuestDay day, QuestClaimMilestonePayload said) => day.PromiseMilestone();
}
