/*
 * Carries the claim for one daily quest through the queue. Of packs the day, the quest, the
 * previewed rewards and the progress into an item, and Ask later sends it. Settle turns the answer
 * into a verdict and lets the base class pay and mark the quest. Until then PutOn keeps the quest
 * claimed on its day.
 */
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.QuestClaimSinglePayload;

/// <summary>Claims the reward of one daily quest.</summary>
sealed class QuestMessage : QuestClaim<Payload, QuestClaimRewardResponse>
{
    /// <summary>
    /// Holds the day as well as the quest, so the same quest claimed on another day gets another
    /// key.
    /// </summary>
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
            new Payload
            {
                dailyId = dailyId,
                questId = questId,
                previewRewards = rewards ?? [],
                progressEntries = progress ?? [],
            }
        );

    /// <summary>
    /// An ERR_ALREADY_CLAIMED refusal becomes AlreadyDone: the quest is marked as claimed, but
    /// nothing is paid here and the quests are read again. What is paid comes from the answer, not
    /// from the preview.
    /// </summary>
    public override ClaimVerdict Settle(QueueItem item, QuestClaimRewardResponse answer, ReadTicket asked) =>
        Finish(
            item,
            !answer.ok && answer.error == "ERR_ALREADY_CLAIMED"
                ? ClaimVerdict.AlreadyDone
                : VerdictOf(answer.ok, answer.idempotent),
            answer.rewards,
            asked,
            quests =>
            {
                if (answer.questId.Length > 0)
                    quests.MarkAsClaimed(answer.questId);
            }
        );

    /// <summary>
    /// The key comes from the stored item, so asking again with that item repeats the same key.
    /// </summary>
    protected override Task<QuestClaimRewardResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Quest.ClaimRewardAsync(
            new()
            {
                questId = said.questId,
                idempotencyKey = item.idempotencyKey,
                progressEntries = said.progressEntries,
            },
            ct
        );

    /// <summary>
    /// Day and quest are joined just as QuestPromises does when it reports the start of the claim,
    /// so both reports share one name.
    /// </summary>
    protected override ClaimReport ReportOf(Payload said, QuestClaimRewardResponse answer) =>
        new(RtRewardSource.DailyQuest, $"{said.dailyId}:{said.questId}", From(answer.rewards));

    protected override void PutOn(QuestDay day, Payload said) => day.Promise(said.questId);
}
