using Engine;

namespace OutGame.Backend;

/// <summary>What happens to the queue when a player leaves his account.</summary>
public static partial class DurableOutboundQueue
{
    /// <summary>
    /// Tries to deliver what the player was promised, before somebody else plays. The account may be left when no claim
    /// waits any more; otherwise <see cref="IsWaitingForRoom"/> tells a full inventory from a missing line.
    /// </summary>
    /// <returns>How many claims still wait.</returns>
    public static async Task<int> TryDrainClaimItemsForAccountBoundaryAsync(string? uid, int timeoutMs)
    {
        if (CountPendingClaimItemsForUid(uid) > 0)
            await Deliver(uid, timeoutMs);
        return CountPendingClaimItemsForUid(uid);
    }

    /// <summary>
    /// Tries to deliver runs, purchases and all else that the player has done. True when nothing waits any more, apart
    /// from what the server refuses.
    /// </summary>
    public static async Task<bool> TryDeliverAsync(string? uid, int timeoutMs)
    {
        if (Has(uid, IsUntold))
            await Deliver(uid, timeoutMs);
        return !Has(uid, IsUntold);
    }

    /// <summary>True when a stone was earned and the inventory is full. Only the player can make room for it.</summary>
    public static bool IsWaitingForRoom(string? uid) =>
        Has(uid, static item => item is { type: QueueItemType.StoneAdd, lastError: "ERR_INVENTORY_FULL" });

    /// <summary>
    /// The account is left before all was sent. Claims can be made anew later, and a raid's result stays. The rest goes
    /// into the file of what can't be delivered.
    /// </summary>
    public static void ClearForUid(string uid)
    {
        IReadOnlyList<QueueItem> left = SnapshotForUid(uid);
        foreach (QueueItem item in left)
            if (!IsClaimType(item.type) && item.type != QueueItemType.BorderBlockadeSubmitRun)
                Queue.GiveUp(item);
        // The newest claim first, since each one takes back what it had put on top of those before.
        foreach (QueueItem claim in left.Where(item => IsClaimType(item.type)).Reverse())
        {
            Queue.Remove(one => one == claim);
            try
            {
                ClaimPendingOverlay.OnClaimDeadLettered(claim);
            }
            // The other claims are taken back all the same.
            catch (Exception problem)
            {
                Log.Warning($"[queue] {claim.type} could not be taken back: {problem}");
            }
        }
    }

    /// <summary>A raid's result stays on this device until the player comes back.</summary>
    static bool IsUntold(QueueItem item) =>
        item is { retrySuspended: false, type: not QueueItemType.BorderBlockadeSubmitRun };

    static async Task Deliver(string? uid, int timeoutMs)
    {
        const int ShortestMilliseconds = 250;
        // The player may have mended what they failed for: a dead line, or a full inventory.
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
