using Engine;
using OutGame.IAP;

namespace OutGame.Boot;

/// <summary>Opens the store, which also finds purchases that were paid and never delivered.</summary>
public sealed class IAPCatalogPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        await OpsProfilePreloadItem.EnsureReleaseChannelResolvedAsync();
        IAPManager.Instance.TryOpenStoreAsync().Watch("opening the store");
    }
}
