using System.Numerics;
using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>Stones for star gems, and star gems themselves. Without a store only the stones are there.</summary>
public sealed class CurrencyPage : Component
{
    static readonly TimeSpan _freshFor = TimeSpan.FromHours(6);

    /// <summary>As large as the two stones may be in its breadth.</summary>
    const float AloneScale = 1.45f;

    public required StorePack[] packs;
    public required GridLayout shelf;

    ShopManager? _shop;
    Task? _asking;

    protected override void Enabled()
    {
        if ((_shop = ShopManager.InstanceOrNone) is { } shop) shop.OnShopDataRefreshed += Show;
        IAPManager.OnCatalogLoaded += Show;
        IAPManager.OnStoreProductsFetched += Show;
        IAPManager.OnPendingOrderStateChanged += Show;
        Show();
        if (IAPManager.SellsStarGems && _asking is null or { IsCompleted: true }) _asking = AskForFirstPurchases();
        _asking?.Watch("asking which packs were bought before");
    }

    protected override void Disabled()
    {
        if (_shop is { } shop) shop.OnShopDataRefreshed -= Show;
        IAPManager.OnCatalogLoaded -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
        IAPManager.OnPendingOrderStateChanged -= Show;
    }

    protected override void LateUpdate() => Arrange();

    void Show()
    {
        foreach (StorePack pack in packs) pack.Show();
        Arrange();
    }

    /// <summary>Few goods lie larger, in the middle.</summary>
    void Arrange()
    {
        bool isAlone = true;
        foreach (StorePack pack in packs) isAlone &= !pack.Object.IsOn;
        shelf.align = new(new(0.5f, isAlone ? 0.5f : 1), Vector2.Zero);
        shelf.Object.LocalScale = new(isAlone ? AloneScale : 1);
    }

    /// <summary>They may have been bought on another device.</summary>
    async Task AskForFirstPurchases()
    {
        if (SaveLoadDataManager.InstanceOrNone is not { } save || !save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(_freshFor)) return;
        if ((await BackendClient.Ask(BackendClients.Iap.GetShineCrystalTierFirstPurchaseStateAsync(CancellationToken.None))).Said is not { } answer) return;
        save.ApplyShineCrystalFirstPurchaseTierStateFromServerResponse(answer, setSyncTimestamp: true, save: true);
        if (IsActive) Show();
    }
}
