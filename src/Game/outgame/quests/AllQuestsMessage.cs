using System.Globalization;
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims the rewards of all daily quests that are done, with the chest if that opens it.</summary>
sealed class AllQuestsMessage : QuestClaim<QuestClaimAllPayload>
{
    /// <param name="signature">Identifies the set of claimed quests.</param>
    public static string KeyOf(string dailyId, int signature) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:questAll:{dailyId}:{signature}");

    /// <inheritdoc cref="QuestMessage.Leave"/>
    public static Task<bool> Leave(
        string? uid,
        string dailyId,
        int signature,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        dailyId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimAll,
                KeyOf(dailyId, signature),
                rewards,
                new QuestClaimAllPayload
                {
                    dailyId = dailyId,
                    signature = signature,
                    previewRewards = rewards ?? [],
                    progressEntries = progress ?? [],
                }
            );

    public static ReconcileOutcome Settle(QueueItem item, QuestClaimAllResponse answer, ReadTicket asked)
    {
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        if (outcome == ReconcileOutcome.Committed && answer.claimedQuests.Count == 0 && !answer.milestoneClaimed)
            return WaitForProgress(item);
        return QuestAnswers.Finish(item, outcome, answer.rewards, asked, quests =>
        {
            // The screen shows the milestone as claimed, but the server hasn't paid it.
            if (quests.MilestoneClaimed && !answer.milestoneClaimed)
                quests.RequestServerStateRefreshAsync();
            foreach (string quest in answer.claimedQuests)
                if (quest.Length > 0)
                    quests.MarkAsClaimed(quest);
            if (answer.milestoneClaimed)
                quests.MarkMilestoneAsClaimed();
        });
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, QuestClaimAllPayload said, CancellationToken ct)
    {
        if (WaitingQuestClaims.IsBehindAnother(item))
            return ExecuteResult.NotSent;
        (QuestClaimAllResponse answer, ReadTicket asked) = await Hear(
            BackendClients.Quest.ClaimAllAsync(
                new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
                ct
            )
        );
        return Report(
            Settle(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            "all:" + said.dailyId,
            QuestAnswers.Pairs(answer.rewards),
            claimable: answer.claimedQuests.Count
        );
    }

    /// <summary>It covers the quests that were done when the player tapped.</summary>
    protected override void PutOn(QuestDay day, QuestClaimAllPayload said)
    {
        DailyQuestConfig config = DailyQuestManager.Instance.Config;
        foreach (QuestProgressSyncEntryFb entry in said.progressEntries)
            if (entry.progress >= config.GetQuestById(entry.questId)?.targetValue)
                day.Promise(entry.questId);
        if (day.CanOpenChest())
            day.PromiseMilestone();
    }
}
