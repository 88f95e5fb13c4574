namespace OutGame.Boot;

/// <summary>Reads what the account owns.</summary>
public sealed class InventorySyncPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public Task RunAsync() => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: false);
}
