using OutGame.Backend;

/// <summary>
/// Keeps track of blessings that the player has owned for the first time. The book marks them as new until it is
/// opened. The server hears of them with the next checkpoint, and again with the one after if that fails. What is still
/// unreported when the game closes is reported when the player next takes the same blessing.
/// </summary>
public sealed class BlessingDiscoveries(SaveLoadDataManager save)
{
    readonly HashSet<int> _new = [],
        _untold = [];

    public bool IsNew(int itemId) => _new.Contains(itemId);

    public void ClearNew() => _new.Clear();

    public void Add(int itemId)
    {
        if (itemId < 1 || save.Server.discoveredBlessingItemIds.Contains(itemId))
            return;
        save.Server.discoveredBlessingItemIds.Add(itemId);
        _new.Add(itemId);
    }

    /// <summary>Adds what the server knows. A list is null if the server didn't send it.</summary>
    public void Take(List<int>? unlocked, List<int>? discovered, bool isSaved)
    {
        BlessingUnlocks.Take(save.Server, unlocked);
        foreach (int itemId in discovered ?? [])
            Add(itemId);
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void AddForCheckpoint(int itemId)
    {
        // Code outside of this game may name no blessing, and the server must not hear of that.
        if (itemId < 1)
            return;
        Add(itemId);
        _untold.Add(itemId);
    }

    /// <summary>Returns the blessings that this checkpoint must report to the server.</summary>
    public List<int> Commit()
    {
        List<int> told = [.. _untold];
        // An older save may have been loaded since they were found.
        foreach (int itemId in told)
            Add(itemId);
        _untold.Clear();
        return told;
    }

    /// <summary>
    /// Reports blessings to the server: with the report of the run if there is one, otherwise one by one.
    /// </summary>
    public async Task Tell(List<int> itemIds)
    {
        if (
            BackendFeatureFlags.UseBlessDiscoverySettlementOnly
            && save.ActiveRun.runInProgress
            && RunSessionReportBuffer.HasAnyActive
        )
        {
            itemIds.ForEach(RunSessionReportBuffer.AddBlessDiscovered);
            RunSessionReportBuffer.PersistNow();
            return;
        }
        for (int i = 0; i < itemIds.Count; i++)
            if (!await Tell(itemIds[i]))
            {
                // The next checkpoint tells it again.
                _untold.UnionWith(itemIds[i..]);
                return;
            }
    }

    async Task<bool> Tell(int itemId)
    {
        ServerAnswer<BlessUnlockResponseFb> answer = await BackendClient.Ask(
            BackendClients.Bless.SetDiscoveredAsync(
                new()
                {
                    blessItemId = itemId,
                    discovered = true,
                    idempotencyKey = PurseCalls.NewKey,
                },
                CancellationToken.None
            )
        );
        if (answer.Granted is { } told)
            save.ApplyBlessUnlockSnapshot(told.unlockedBlessItemIds, told.discoveredBlessItemIds, save: false);
        // If the server has refused for good, asking again is useless.
        return answer.Granted is not null || answer.IsForGood;
    }
}
