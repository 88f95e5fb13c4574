using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The blessings that offers may contain.</summary>
public static class BlessingUnlocks
{
    /// <summary>Open from the start, in the order of the catalog.</summary>
    static IEnumerable<int> Initial => Game.Find<IBlessingCatalog>()?.InitialItemIds is { Count: > 0 } known ? known : Enumerable.Range(1001, 20);

    /// <param name="unlocked">All that the server knows.</param>
    public static void Take(ServerAuthorityData server, IEnumerable<int>? unlocked, IEnumerable<int>? discovered)
    {
        // Those that it will hear of later stay open.
        IEnumerable<int> untold = DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Where(item => item.type == QueueItemType.BlessSetUnlock)
            .Select(item => OutboundExecution.Payload<DurableOutboundQueue.BlessSetUnlockPayload>(item)?.blessItemId ?? 0);
        server.unlockedBlessingItemIds = [.. (unlocked ?? []).Concat(untold).Where(id => id > 0).Distinct()];
        AddInitial(server);
        server.discoveredBlessingItemIds = [.. server.discoveredBlessingItemIds.Union(discovered ?? [])];
    }

    /// <summary>The dictionary knows it from now on.</summary>
    public static void Discover(ServerAuthorityData server, int itemId)
    {
        if (!server.discoveredBlessingItemIds.Contains(itemId)) server.discoveredBlessingItemIds.Add(itemId);
    }

    public static void AddInitial(ServerAuthorityData server)
    {
        server.unlockedBlessingItemIds.AddRange(Initial.Except(server.unlockedBlessingItemIds));
        server.unlockedBlessingItemIds.Sort();
    }
}
