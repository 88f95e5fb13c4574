using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// A claim for rewards of one day's quests. As long as it waits in the queue, what it covers counts as claimed,
/// whatever the server says meanwhile.
/// </summary>
abstract class QuestClaim<T, TAnswer> : ClaimMessage<T, TAnswer>, IQuestClaim
    where T : class
    where TAnswer : class
{
    public void PutOn(QuestDay day, QueueItem item)
    {
        if (item.Payload<T>() is { } said)
            PutOn(day, said);
    }

    /// <summary>Promises what this claim covers, or it would be offered again after the next answer.</summary>
    protected abstract void PutOn(QuestDay day, T said);

    protected sealed override void Reread(QueueItem item) => Reread();

    /// <param name="mark">Marks what was claimed. Not called if the server has refused.</param>
    protected static ClaimVerdict Finish(
        QueueItem item,
        ClaimVerdict verdict,
        List<QuestRewardEntryFb> rewards,
        ReadTicket asked,
        Action<DailyQuestManager> mark
    )
    {
        Action pay = Payment(item, verdict, From(rewards), asked);
        return Finish(item, verdict, Write);

        void Write()
        {
            if (verdict == ClaimVerdict.Committed)
                pay();
            if (verdict != ClaimVerdict.Rejected)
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
            if (verdict != ClaimVerdict.Committed)
                Reread();
        }
    }

    /// <summary>Reads today's quests and the purse when a claim has not ended as the player was shown.</summary>
    static void Reread()
    {
        Try(DailyQuestManager.Instance.SyncAsync);
        RecoverAuthority(Domain.Wallet);
    }
}

/// <inheritdoc cref="QuestClaim{T, TAnswer}"/>
interface IQuestClaim
{
    void PutOn(QuestDay day, QueueItem item);
}
