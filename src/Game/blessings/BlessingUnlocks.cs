using System.Collections.Immutable;
using Engine;

/// <summary>Which blessings are unlocked, and so can be offered at all.</summary>
public static class BlessingUnlocks
{
    /// <summary>Used as long as there is no catalog that could be asked.</summary>
    static readonly ImmutableArray<int> _first = [.. Enumerable.Range(1001, 20)];

    /// <summary>Unlocked from the start, in the order of the catalog.</summary>
    static IEnumerable<int> Initial =>
        Game.Find<IBlessingCatalog>()?.InitialItemIds is { Count: > 0 } known ? known : _first;

    /// <summary>
    /// Adds what the server has unlocked. Nothing is removed, since the server may not have heard of a recent unlock
    /// yet.
    /// </summary>
    /// <param name="unlocked">All that the server knows; null when it doesn't say.</param>
    public static void Take(ServerAuthorityData server, IEnumerable<int>? unlocked)
    {
        server.unlockedBlessingItemIds = [.. server.unlockedBlessingItemIds.Union(unlocked ?? []).Where(id => id > 0)];
        AddInitial(server);
    }

    /// <summary>When two saves of an account meet, the unlocks of both count.</summary>
    public static void MergeFromBaseline(ServerAuthorityData baseline, ServerAuthorityData result)
    {
        Take(result, baseline.unlockedBlessingItemIds);
        result.discoveredBlessingItemIds =
        [
            .. result.discoveredBlessingItemIds.Union(baseline.discoveredBlessingItemIds).Where(id => id > 0),
        ];
    }

    public static void AddInitial(ServerAuthorityData server)
    {
        server.unlockedBlessingItemIds.AddRange(Initial.Except(server.unlockedBlessingItemIds));
        server.unlockedBlessingItemIds.Sort();
    }
}
