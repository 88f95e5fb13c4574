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

    /// <summary>
    /// The claim comes again later: the server has paid nothing, so it doesn't know yet what the player has reached.
    /// </summary>
    public static ReconcileOutcome WaitForProgress(QueueItem item)
    {
        Log.Warning(
            $"[ClaimPendingOverlay] {item.type} {DurableOutboundQueue.ShortKey(item.idempotencyKey)} was accepted "
                + "and paid nothing. It is sent again."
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
                // A quest of another day may have the same name.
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

    /// <param name="write">Not called when another account plays by now, since the counts aren't its own.</param>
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

    /// <summary>
    /// Writes the rewards when it is called. Whether something newer is known is decided before, since the end of the
    /// claim itself counts as news.
    /// </summary>
    public static Action Payment(QueueItem item, List<Entry> rewards, ReadTicket asked)
    {
        bool isOld = IsOvertaken(rewards, asked);
        return () =>
        {
            ApplyConfirmed(rewards, freshGrant: !isOld);
            RecoverAuthority(UntoldOf(item, rewards));
        };
    }

    /// <summary>
    /// The places of rewards that the player was shown and the answer doesn't name. Their counts are in doubt.
    /// </summary>
    public static Domain UntoldOf(QueueItem item, List<Entry> told) =>
        DomainsOf([
            .. From(item.Payload<Preview>()?.previewRewards)
                .Where(shown => !told.Exists(reward => reward.ItemId == shown.ItemId)),
        ]);

    /// <summary>The field of all claims that says what the player was shown.</summary>
    sealed class Preview
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }
}
