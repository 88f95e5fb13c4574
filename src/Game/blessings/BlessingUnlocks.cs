using Engine;

/// <summary>The blessings that offers may contain.</summary>
public static class BlessingUnlocks
{
    /// <summary>Open from the start, in the order of the catalog.</summary>
    static IEnumerable<int> Initial => Game.Find<IBlessingCatalog>()?.InitialItemIds is { Count: > 0 } known ? known : Enumerable.Range(1001, 20);

    public static void AddInitial(ServerAuthorityData server)
    {
        server.unlockedBlessingItemIds.AddRange(Initial.Except(server.unlockedBlessingItemIds));
        server.unlockedBlessingItemIds.Sort();
    }
}
