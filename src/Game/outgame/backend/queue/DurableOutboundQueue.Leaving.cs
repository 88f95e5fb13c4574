using Engine;

namespace OutGame.Backend;

/// <summary>What happens to the queue when a player leaves his account.</summary>
public static partial class DurableOutboundQueue
{
    /// <summary>
    /// Tries to deliver the claims of an account before another one plays. The player may leave it once no claim is
    /// left. Otherwise <see cref="IsWaitingForRoom"/> tells whether the inventory is full or the network is down.
    /// </summary>
    /// <returns>How many claims still wait.</returns>
    public static async Task<int> TryDrainClaimItemsForAccountBoundaryAsync(string? uid, int timeoutMs)
    {
        if (CountPendingClaimItemsForUid(uid) > 0)
            await Deliver(uid, timeoutMs);
        return CountPendingClaimItemsForUid(uid);
    }

    /// <summary>
    /// Tries to deliver everything that the player has done. True if nothing is left, except what the server refuses.
    /// </summary>
    public static async Task<bool> TryDeliverAsync(string? uid, int timeoutMs)
    {
        if (Has(uid, IsUntold))
            await Deliver(uid, timeoutMs);
        return !Has(uid, IsUntold);
    }

    /// <summary>
    /// Called when the player leaves the account although not everything was sent. Claims are dropped, since they can
    /// be made again later. What nothing else remembers stays in the queue. The rest goes into the file of undelivered
    /// items.
    /// </summary>
    public static void ClearForUid(string uid)
    {
        IReadOnlyList<QueueItem> left = SnapshotForUid(uid);
        foreach (QueueItem item in left)
            if (Messages.Of(item) is { IsClaim: false, IsOnlyCopy: false })
                Queue.GiveUp(item);
        // The newest claim comes first, since each one undoes what it has changed on top of the earlier ones.
        foreach (QueueItem claim in left.Where(static item => Messages.Of(item).IsClaim).Reverse())
        {
            Queue.Remove(one => one == claim);
            try
            {
                Messages.Of(claim).Undo(claim).Watch("taking a claim back");
            }
            // One failure must not keep the other claims in the queue.
            catch (Exception problem)
            {
                Log.Warning($"[queue] {claim.type} could not be taken back: {problem}");
            }
        }
    }

    /// <summary>What stays in the queue until the player comes back doesn't keep him.</summary>
    static bool IsUntold(QueueItem item) => !item.retrySuspended && !Messages.Of(item).IsOnlyCopy;

    static async Task Deliver(string? uid, int timeoutMs)
    {
        const int ShortestMilliseconds = 250;
        // Tries all of them at once: the player may have connected to the network again, or made room in the inventory.
        MakeDue(uid, IsUntold);
        using var late = new CancellationTokenSource(
            TimeSpan.FromMilliseconds(Math.Max(ShortestMilliseconds, timeoutMs)),
            Game.Current.Clock
        );
        try
        {
            await FinishFlushAsync(uid, late.Token);
        }
        catch (Exception problem)
        {
            Log.Warning(
                $"[queue] not all of {UidSuffix(uid)} was delivered before the account is left: "
                    + $"{problem.GetType().Name}: {problem.Message}"
            );
        }
    }
}
