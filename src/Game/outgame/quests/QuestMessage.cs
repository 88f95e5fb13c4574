using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the reward of one daily quest.</summary>
sealed class QuestMessage : QuestClaim<QuestClaimSinglePayload>
{
    public static string KeyOf(string dailyId, string questId) => $"claim:questSingle:{dailyId}:{questId}";

    /// <inheritdoc cref="PendingClaims.Take"/>
    /// <param name="progress">What has earned it. The server may not have heard of that yet.</param>
    public static Task<bool> Leave(
        string? uid,
        string dailyId,
        string questId,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        dailyId.Length == 0 || questId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimSingle,
                KeyOf(dailyId, questId),
                rewards,
                new QuestClaimSinglePayload
                {
                    dailyId = dailyId,
                    questId = questId,
                    previewRewards = rewards ?? [],
                    progressEntries = progress ?? [],
                }
            );

    public static ReconcileOutcome Settle(QueueItem item, QuestClaimRewardResponse answer, ReadTicket asked) =>
        QuestAnswers.Finish(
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

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        QuestClaimSinglePayload said,
        CancellationToken ct
    )
    {
        (QuestClaimRewardResponse answer, ReadTicket asked) = await Hear(
            BackendClients.Quest.ClaimRewardAsync(
                new()
                {
                    questId = said.questId,
                    idempotencyKey = item.idempotencyKey,
                    progressEntries = said.progressEntries,
                },
                ct
            )
        );
        return Report(
            Settle(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            $"{said.dailyId}:{said.questId}",
            QuestAnswers.Pairs(answer.rewards)
        );
    }

    protected override void PutOn(QuestDay day, QuestClaimSinglePayload said) => day.Promise(said.questId);
}
