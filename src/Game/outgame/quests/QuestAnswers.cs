using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.RewardSettlement;

/// <summary>Takes the server's answers to claims of daily quests, of which there are three kinds.</summary>
static class QuestAnswers
{
    /// <param name="mark">Marks what was claimed. Not called if the server has refused.</param>
    public static ReconcileOutcome Finish(
        QueueItem item,
        ReconcileOutcome outcome,
        List<QuestRewardEntryFb> rewards,
        ReadTicket asked,
        Action<DailyQuestManager> mark
    )
    {
        Action pay = Payment(item, outcome, From(rewards), asked);
        return ClaimEnds.Finish(item, outcome, Write);

        void Write()
        {
            if (outcome == ReconcileOutcome.Committed)
                pay();
            if (outcome != ReconcileOutcome.Rejected)
            {
                // Quests of different days can have the same name.
                DailyQuestManager quests = DailyQuestManager.Instance;
                if (quests.CurrentDailyId == WaitingQuestClaims.DayOf(item))
                    mark(quests);
                PassService.ApplyPassExpToAllCaches(
                    rewards
                        .Where(static reward => AccountItems.ItemOf(reward.itemId) == ItemIDType.PassExp)
                        .Sum(static reward => reward.count)
                );
            }
            if (outcome != ReconcileOutcome.Committed)
                Reread();
        }
    }

    /// <summary>Reads today's quests and the purse when a claim has not ended as the player was shown.</summary>
    public static void Reread()
    {
        Try(DailyQuestManager.Instance.SyncAsync);
        RecoverAuthority(Domain.Wallet);
    }

    /// <summary>For the telemetry.</summary>
    public static IEnumerable<(string Id, int Count)> Pairs(List<QuestRewardEntryFb> rewards) =>
        rewards.Select(static reward => (reward.itemId, reward.count));
}
