using Engine;

/// <summary>The blessings that offers may contain.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Open from the start, in the order of the catalog.</summary>
    public static IEnumerable<int> GetInitialUnlockedBlessItemIds() =>
        Game.Find<IBlessingCatalog>()?.InitialItemIds is { Count: > 0 } known ? known : Enumerable.Range(1001, 20);

    public static void EnsureInitialBlessUnlockIds(ServerAuthorityData server)
    {
        server.unlockedBlessingItemIds.AddRange(GetInitialUnlockedBlessItemIds().Except(server.unlockedBlessingItemIds));
        server.unlockedBlessingItemIds.Sort();
    }
}
