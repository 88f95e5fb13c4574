using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the reward of one daily quest.</summary>
sealed class QuestMessage : QuestClaim<QuestClaimSinglePayload, QuestClaimRewardResponse>
{
    public static string KeyOf(string dailyId, string questId) => $"claim:questSingle:{dailyId}:{questId}";

    /// <param name="progress">What has earned it. The server may not have heard of that yet.</param>
    public static QueueItem Of(
        string? uid,
        string dailyId,
        string questId,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        QueueItem.Of(
            uid,
            QueueItemType.QuestClaimSingle,
            KeyOf(dailyId, questId),
            new QuestClaimSinglePayload
            {
                dailyId = dailyId,
                questId = questId,
                previewRewards = rewards ?? [],
                progressEntries = progress ?? [],
            }
        );

    public override ReconcileOutcome Settle(QueueItem item, QuestClaimRewardResponse answer, ReadTicket asked) =>
        Finish(
            item,
            !answer.ok && answer.error == "ERR_ALREADY_CLAIMED"
                ? ReconcileOutcome.AlreadyDone
                : OutcomeOf(answer.ok, answer.idempotent),
            answer.rewards,
            asked,
            quests =>
            {
                if (answer.questId.Length > 0)
                    quests.MarkAsClaimed(answer.questId);
            }
        );

    protected override Task<QuestClaimRewardResponse> Ask(
        QueueItem item,
        QuestClaimSinglePayload said,
        CancellationToken ct
    ) =>
        BackendClients.Quest.ClaimRewardAsync(
            new()
            {
                questId = said.questId,
                idempotencyKey = item.idempotencyKey,
                progressEntries = said.progressEntries,
            },
            ct
        );

    protected override ClaimReport ReportOf(QuestClaimSinglePayload said, QuestClaimRewardResponse answer) =>
        new(RtRewardSource.DailyQuest, $"{said.dailyId}:{said.questId}", From(answer.rewards));

    protected override void PutOn(QuestDay day, QuestClaimSinglePayload said) => day.Promise(said.questId);
}
