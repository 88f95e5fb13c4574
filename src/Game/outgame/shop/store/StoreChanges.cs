namespace OutGame.IAP;

/// <summary>
/// Tells a screen of all that may change what it can sell, between its <see cref="Listen"/> and its
/// <see cref="Leave"/>.
/// </summary>
sealed class StoreChanges(Action changed)
{
    ShopManager? _shop;

    public void Listen()
    {
        if ((_shop = ShopManager.Instance) is { } shop)
            shop.OnPackagePurchaseAvailabilityChanged += changed;
        IAPManager.OnCatalogLoaded += changed;
        IAPManager.OnStoreProductsFetched += changed;
        IAPManager.OnPendingOrderStateChanged += changed;
    }

    public void Leave()
    {
        if (_shop is { } shop)
            shop.OnPackagePurchaseAvailabilityChanged -= changed;
        IAPManager.OnCatalogLoaded -= changed;
        IAPManager.OnStoreProductsFetched -= changed;
        IAPManager.OnPendingOrderStateChanged -= changed;
    }
}
