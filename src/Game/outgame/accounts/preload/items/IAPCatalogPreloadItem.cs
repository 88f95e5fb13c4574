using Engine;
using OutGame.IAP;

namespace OutGame.Boot;

/// <summary>Opens the store, which also finds purchases that were paid and never delivered.</summary>
public sealed class IAPCatalogPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        await OpsProfilePreloadItem.EnsureReleaseChannelResolvedAsync();
        IAPManager.Instance.TryOpenStoreAsync().Watch("opening the store");
    }
}
