namespace OutGame.Boot;

/// <summary>Reads what the account owns.</summary>
public sealed class InventorySyncPreloadItem : CampPreloadItem
{
    public override Task RunAsync() => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: false);
}
