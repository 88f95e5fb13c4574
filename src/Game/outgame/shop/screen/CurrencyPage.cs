using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>Stones for star gems, and star gems themselves. Without a store only the stones are there.</summary>
public sealed class CurrencyPage : Component
{
    static readonly TimeSpan _freshFor = TimeSpan.FromHours(6);

    public required StorePack[] packs;

    /// <summary>All goods, and the stones alone on larger cards.</summary>
    public required Box shelf,
        few;

    Task? _asking;

    protected override void Enabled()
    {
        ShopManager.Instance.OnShopDataRefreshed += Show;
        IAPManager.OnCatalogLoaded += Show;
        IAPManager.OnStoreProductsFetched += Show;
        IAPManager.OnPendingOrderStateChanged += Show;
        Show();
        if (IAPManager.SellsStarGems && _asking is null or { IsCompleted: true })
            _asking = AskForFirstPurchases();
        _asking?.Watch("asking which packs were bought before");
    }

    protected override void Disabled()
    {
        ShopManager.Instance.OnShopDataRefreshed -= Show;
        IAPManager.OnCatalogLoaded -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
        IAPManager.OnPendingOrderStateChanged -= Show;
    }

    protected override void LateUpdate() => Arrange();

    void Show()
    {
        foreach (StorePack pack in packs)
            pack.Show();
        Arrange();
    }

    void Arrange()
    {
        bool isAnySold = Array.Exists(packs, static pack => pack.Object.IsOn);
        shelf.Object.IsOn = isAnySold;
        few.Object.IsOn = !isAnySold;
    }

    /// <summary>First purchases may have been made on another device.</summary>
    async Task AskForFirstPurchases()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(_freshFor))
            return;
        ServerAnswer<IapShineCrystalTierFirstPurchaseStateResponse> told = await BackendClient.Ask(
            BackendClients.Iap.GetShineCrystalTierFirstPurchaseStateAsync(CancellationToken.None)
        );
        if (told.Said is not { } answer)
            return;
        save.ApplyShineCrystalFirstPurchaseTierStateFromServerResponse(answer, setSyncTimestamp: true, save: true);
        if (IsActive)
            Show();
    }
}
