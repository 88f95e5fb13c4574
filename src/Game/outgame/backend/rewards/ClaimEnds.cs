using Engine;
using OutGame.Auth;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// The end of a claim. First it leaves the queue, so that no screen adds its reward to a balance that has it already;
/// then the true counts are written, and then everybody hears of it, once.
/// </summary>
static class ClaimEnds
{
    public static ReconcileOutcome Judge(bool isGranted, bool isRepeated) =>
        !isGranted ? ReconcileOutcome.Rejected
        : isRepeated ? ReconcileOutcome.AlreadyDone
        : ReconcileOutcome.Committed;

    /// <summary>What was reached here hasn't reached the server, or it would have paid something.</summary>
    public static ReconcileOutcome WaitForProgress(QueueItem item)
    {
        Log.Warning(
            $"[ClaimPendingOverlay] {item.type} {DurableOutboundQueue.ShortKey(item.idempotencyKey)} was accepted "
                + $"and paid nothing. It is sent again."
        );
        NotifyChanged();
        return ReconcileOutcome.Retry;
    }

    public static ReconcileOutcome FinishQuest(
        QueueItem item,
        ReconcileOutcome outcome,
        List<QuestRewardEntryFb> rewards,
        ReadTicket asked,
        Action<DailyQuestManager> mark
    )
    {
        Action pay = Payment(item, From(rewards), asked);
        return Finish(item, outcome, Write, ClaimResyncs.Quests);

        void Write()
        {
            if (outcome == ReconcileOutcome.Committed)
                pay();
            if (outcome != ReconcileOutcome.Rejected)
            {
                // Of another day there may be a quest of the same name.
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
                ClaimResyncs.Quests();
        }
    }

    public static ReconcileOutcome Finish(QueueItem item, ReconcileOutcome outcome, Action write, Action resync)
    {
        End(item, isPaid: outcome != ReconcileOutcome.Rejected);
        Tell(item, write, resync);
        return outcome;
    }

    /// <param name="write">Left out when somebody else plays by now: the counts aren't his.</param>
    /// <param name="resync">
    /// Called when <paramref name="write"/> fails halfway. The claim is gone, so nobody would try again.
    /// </param>
    public static void Tell(QueueItem item, Action write, Action resync)
    {
        try
        {
            if (IsOfWhoPlays(item))
                write();
        }
        catch
        {
            resync();
            throw;
        }
        finally
        {
            NotifyChanged();
        }
    }

    public static bool IsOfWhoPlays(QueueItem item) => item.uid == AuthRuntimeContext.Uid;

    /// <summary>Looks at once whether something newer is known, since the end of a claim counts as news.</summary>
    public static Action Payment(QueueItem item, List<Entry> rewards, ReadTicket asked)
    {
        bool isOld = IsOvertaken(rewards, asked);
        return () =>
        {
            ApplyConfirmed(rewards, freshGrant: !isOld);
            RecoverAuthority(UntoldOf(item, rewards));
        };
    }

    /// <summary>The player was shown something that the answer doesn't name, so its count is in doubt.</summary>
    public static Domain UntoldOf(QueueItem item, List<Entry> told) =>
        DomainsOf([
            .. From(item.Payload<Preview>()?.previewRewards)
                .Where(shown => !told.Exists(reward => reward.ItemId == shown.ItemId)),
        ]);

    /// <summary>Each claim says what the player was shown.</summary>
    sealed class Preview
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }
}
