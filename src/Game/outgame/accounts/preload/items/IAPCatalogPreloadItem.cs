using Engine;
using OutGame.IAP;

namespace OutGame.Boot;

/// <summary>What can be bought, and what was paid and never heard of.</summary>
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
