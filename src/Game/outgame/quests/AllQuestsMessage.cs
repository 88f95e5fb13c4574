/*
 * Builds the stored request that claims all finished quests at once, sends it, and applies the
 * answer to the daily quests. Of packs the day, the signature, the expected rewards and the
 * progress into a queue item. Send holds the item back while it is behind another claim, Ask makes
 * the request, and Settle marks as claimed what the server names. PutOn marks the same claim on a
 * QuestDay as promised, from the stored progress alone.
 */
using System.Globalization;
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.QuestClaimAllPayload;

/// <summary>Claims the rewards of all daily quests that are done, with the chest if that opens it.</summary>
sealed class AllQuestsMessage : QuestClaim<Payload, QuestClaimAllResponse>
{
    /// <param name="signature">Identifies the set of claimed quests.</param>
    public static string KeyOf(string dailyId, int signature) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:questAll:{dailyId}:{signature}");

    /// <inheritdoc cref="QuestMessage.Of"/>
    public static QueueItem Of(
        string? uid,
        string dailyId,
        int signature,
        List<QuestRewardEntryFb>? rewards,
        List<QuestProgressSyncEntryFb>? progress
    ) =>
        QueueItem.Of(
            uid,
            QueueItemType.QuestClaimAll,
            KeyOf(dailyId, signature),
            new Payload
            {
                dailyId = dailyId,
                signature = signature,
                previewRewards = rewards ?? [],
                progressEntries = progress ?? [],
            }
        );

    public override ClaimVerdict Settle(QueueItem item, QuestClaimAllResponse answer, ReadTicket asked)
    {
        ClaimVerdict verdict = VerdictOf(answer.ok, answer.idempotent);
        // A commit that claimed neither a quest nor the chest is not finished but waits for
        // progress. An empty list with milestoneClaimed set does go on, since the chest alone was
        // paid.
        if (verdict == ClaimVerdict.Committed && answer.claimedQuests.Count == 0 && !answer.milestoneClaimed)
            return WaitForProgress(item);
        return Finish(item, verdict, answer.rewards, asked, quests =>
        {
            // The screen shows the milestone as claimed, but the server hasn't paid it.
            if (quests.MilestoneClaimed && !answer.milestoneClaimed)
                quests.RequestServerStateRefreshAsync();
            // Marks only what the server lists, which may be fewer quests than were sent.
            foreach (string quest in answer.claimedQuests)
                if (quest.Length > 0)
                    quests.MarkAsClaimed(quest);
            if (answer.milestoneClaimed)
                quests.MarkMilestoneAsClaimed();
        });
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct) =>
        WaitingQuestClaims.IsBehindAnother(item) ? ExecuteResult.NotSent : await base.Send(item, said, ct);

    /// <summary>
    /// Sends just the key and the progress; the day, signature and expected rewards stay in the
    /// stored item.
    /// </summary>
    protected override Task<QuestClaimAllResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Quest.ClaimAllAsync(
            new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
            ct
        );

    /// <summary>
    /// Claimed counts quests only, so a chest adds to the rewards but not to this number.
    /// </summary>
    protected override ClaimReport ReportOf(Payload said, QuestClaimAllResponse answer) =>
        new(RtRewardSource.DailyQuest, "all:" + said.dailyId, From(answer.rewards))
        {
            Claimed = answer.claimedQuests.Count,
        };

    /// <summary>It covers the quests that were done when the player tapped.</summary>
    protected override void PutOn(QuestDay day, Payload said)
    {
        DailyQuestConfig config = DailyQuestManager.Instance.Config;
        // Compares the stored progress with the target: for a target of 10, an entry with 10 is
        // promised and one with 9 is not. A quest missing from the config gives null, which makes
        // the comparison false and skips it.
        foreach (QuestProgressSyncEntryFb entry in said.progressEntries)
            if (entry.progress >= config.GetQuestById(entry.questId)?.targetValue)
                day.Promise(entry.questId);
        // Must follow the loop, because the quests promised there may be the ones that open the
        // chest.
        if (day.CanOpenChest())
            day.PromiseMilestone();
    }
}
