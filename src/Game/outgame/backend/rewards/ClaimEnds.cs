using Engine;
using OutGame.Auth;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Ends a claim when the server has answered. The order matters: first the claim leaves the queue, so that no screen
/// adds its reward to a balance that already contains it; then the true counts are written; and then the screens are
/// told, only once.
/// </summary>
static class ClaimEnds
{
    public static ReconcileOutcome OutcomeOf(bool isGranted, bool isRepeated) =>
        !isGranted ? ReconcileOutcome.Rejected
        : isRepeated ? ReconcileOutcome.AlreadyDone
        : ReconcileOutcome.Committed;

    /// <summary>
    /// The server has accepted the claim but paid nothing, so it doesn't know yet what the player has achieved. The
    /// claim stays in the queue and is sent again.
    /// </summary>
    public static ReconcileOutcome WaitForProgress(QueueItem item)
    {
        Log.Warning(
            $"[claims] {item.type} {DurableOutboundQueue.ShortKey(item.idempotencyKey)} was accepted "
                + "and paid nothing. It is sent again."
        );
        NotifyChanged();
        return ReconcileOutcome.Retry;
    }

    /// <summary>Ends the claim, and writes the answer as <see cref="Tell"/> says.</summary>
    public static ReconcileOutcome Finish(QueueItem item, ReconcileOutcome outcome, Action write)
    {
        End(item, isPaid: outcome != ReconcileOutcome.Rejected);
        Tell(item, write);
        return outcome;
    }

    /// <param name="write">Writes the counts. Not called if another account is playing by now.</param>
    public static void Tell(QueueItem item, Action write)
    {
        try
        {
            if (IsOfWhoPlays(item))
                write();
        }
        catch
        {
            // Perhaps only half of it is written, and nothing else would correct the rest: the claim is gone.
            RecoverAuthority(ReplayRecoveryDomains);
            throw;
        }
        finally
        {
            NotifyChanged();
        }
    }

    /// <summary>Whether the item belongs to the account that is playing now.</summary>
    public static bool IsOfWhoPlays(QueueItem item) => item.uid == AuthRuntimeContext.Uid;

    /// <summary>
    /// Prepares the writing of the rewards: the returned action writes them, or reads their counts if they weren't paid
    /// just now. Whether a newer count is known is checked at once, because ending the claim already marks some counts
    /// as new.
    /// </summary>
    public static Action Payment(QueueItem item, ReconcileOutcome outcome, List<Entry> rewards, ReadTicket asked)
    {
        bool isOld = outcome != ReconcileOutcome.Committed || IsOvertaken(rewards, asked);
        return () =>
        {
            ApplyConfirmed(rewards, freshGrant: !isOld);
            RecoverAuthority(UntoldOf(item, rewards));
        };
    }

    /// <summary>
    /// Where the rewards are kept that the player was shown, but that the answer doesn't mention. Those counts are in
    /// doubt.
    /// </summary>
    public static Domain UntoldOf(QueueItem item, List<Entry> told) =>
        DomainsOf([
            .. From(item.Payload<Preview>()?.previewRewards)
                .Where(shown => !told.Exists(reward => reward.ItemId == shown.ItemId)),
        ]);

    /// <summary>
    /// Reads something that nobody waits for. If that fails, the next screen that needs it reads it.
    /// </summary>
    public static void Try(Func<Task> read)
    {
        _ = Begin();

        async Task Begin()
        {
            try
            {
                await read();
            }
            catch (Exception problem)
            {
                Log.Info($"[claims] nothing could be read: {problem.GetType().Name}: {problem.Message}");
            }
        }
    }

    /// <summary>The field that the payloads of all claims have in common: what the player was shown.</summary>
    sealed class Preview
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }
}
