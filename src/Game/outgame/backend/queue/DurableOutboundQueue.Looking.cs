using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Questions about what waits in the queue.</summary>
public static partial class DurableOutboundQueue
{
    public static bool HasPending(string? uid, QueueItemType type, string idempotencyKey) =>
        Has(uid, item => item.type == type && item.idempotencyKey == idempotencyKey);

    public static bool HasPending(string? uid, QueueItemType type) => Has(uid, item => item.type == type);

    /// <summary>Whether an item with this key is sent until there is an answer.</summary>
    internal static bool Holds(string key) => Has(AuthRuntimeContext.Uid, item => item.idempotencyKey == key);

    /// <summary>The items of an account in their order. The list is a copy, but the items are not.</summary>
    public static IReadOnlyList<QueueItem> SnapshotForUid(string? uid) =>
        string.IsNullOrEmpty(uid) ? [] : [.. Queue.Items.Where(item => item.uid == uid)];

    public static int CountPendingClaimItemsForUid(string? uid) =>
        SnapshotForUid(uid).Count(static item => Messages.Of(item).IsClaim);

    /// <summary>
    /// Whether the server hasn't heard everything of all runs. Its counts are behind those of this device then.
    /// </summary>
    internal static bool IsAnyRunUntold(string uid) =>
        Has(uid, static item => Messages.Of(item).RunOf(item) is not null);

    /// <summary>Whether this very object is in the queue, not just an equal one.</summary>
    public static bool IsStillQueued(QueueItem? item) => Game.Own<OutboundQueue>().Has(item);

    static bool Has(string? uid, Predicate<QueueItem> isMeant)
    {
        if (string.IsNullOrEmpty(uid))
            return false;
        foreach (QueueItem item in Queue.Items)
            if (item.uid == uid && isMeant(item))
                return true;
        return false;
    }
}
