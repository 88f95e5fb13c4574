using OutGame.Backend;

/// <summary>
/// The blessings that were held for the first time. The book marks them as new until somebody has looked, and the
/// server hears of them with the next checkpoint; what it doesn't hear waits for the one after.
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

    /// <summary>Takes what the server knows; null where it doesn't say.</summary>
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
        if (itemId < 1)
            return;
        Add(itemId);
        _untold.Add(itemId);
    }

    /// <summary>Answers what the checkpoint has to tell.</summary>
    public List<int> Commit()
    {
        List<int> told = [.. _untold];
        // An older save may have been put in place since they were found.
        foreach (int itemId in told)
            Add(itemId);
        _untold.Clear();
        return told;
    }

    /// <summary>With the report of the run if there is one, otherwise one after the other.</summary>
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
        // The server will never take what it has refused for good.
        return answer.Granted is not null || answer.IsForGood;
    }
}
