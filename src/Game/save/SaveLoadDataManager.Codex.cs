using OutGame.Auth;

/// <summary>The names by which others ask for blessings that were found, and for stories that were read.</summary>
public partial class SaveLoadDataManager
{
    public BlessingDiscoveries Discoveries { get; }

    // New finds are only added to the server's list. The device's own list is still read, since a save may bring one.

    public IReadOnlyList<int> GetDiscoveredBlessingItemIds() =>
        IsOwnLocal
            ? [.. Server.discoveredBlessingItemIds.Union(Local.discoveredBossBlessingItemIds)]
            : [.. Server.discoveredBlessingItemIds];

    public bool IsBlessingDiscovered(int itemId) =>
        Server.discoveredBlessingItemIds.Contains(itemId)
        || BossBlessingCatalog.IsBossBlessing(itemId)
            && IsOwnLocal
            && Local.discoveredBossBlessingItemIds.Contains(itemId);

    public void MarkBlessingDiscovered(int itemId) => Discoveries.Add(itemId);

    public void QueueBlessingDiscoveredAtNextCheckpoint(int itemId) => Discoveries.AddForCheckpoint(itemId);

    public bool IsBlessingNewForDictionary(int itemId) => Discoveries.IsNew(itemId);

    public void ClearBlessDictionaryNewPins() => Discoveries.ClearNew();

    // Boss blessings, as this device knows them.

    public bool HasCarriedBossBlessingRewardIntoRun(int itemId) =>
        Local.bossBlessingRewardsCarriedIntoRun.Contains(itemId);

    public bool IsBossBlessingUnlocked(int itemId) => IsOwnLocal && Local.unlockedBossBlessingItemIds.Contains(itemId);

    public bool TryRecordBossBlessingUnlock(int itemId)
    {
        if (
            !IsOwnLocal
            || Local.unlockedBossBlessingItemIds.Contains(itemId)
            || !BossBlessingCatalog.IsBossBlessing(itemId)
        )
            return false;
        Local.unlockedBossBlessingItemIds.Add(itemId);
        return true;
    }

    public void RecordBossBlessingRewardsCarriedIntoRun()
    {
        if (IsOwnLocal)
            CampPriorities.RecordCarried();
    }

    // Stories of heroes.

    public bool IsHeroDictionaryCompleted(string id) => Local.completedHeroDictionaryIds.Contains(id);

    public bool IsHeroDictionaryStoryRead(string id) => Local.readHeroDictionaryStoryIds.Contains(id);

    public bool TryMarkHeroDictionaryStoryRead(string id)
    {
        if (!IsHeroDictionaryCompleted(id) || IsHeroDictionaryStoryRead(id))
            return false;
        Local.readHeroDictionaryStoryIds.Add(id);
        SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    bool IsOwnLocal => IsLocalOwnedBy(AuthRuntimeContext.Uid);
}
