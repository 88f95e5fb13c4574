namespace OutGame.IAP;

/// <summary>
/// Tells a screen of all that may change what it can sell, between its <see cref="Listen"/> and its
/// <see cref="Leave"/>.
/// </summary>
sealed class StoreChanges(Action changed)
{
    public void Listen()
    {
        ShopManager.Instance.Packages.Changed += changed;
        IAPManager.OnCatalogLoaded += changed;
        IAPManager.OnStoreProductsFetched += changed;
        IAPManager.OnPendingOrderStateChanged += changed;
    }

    public void Leave()
    {
        ShopManager.Instance.Packages.Changed -= changed;
        IAPManager.OnCatalogLoaded -= changed;
        IAPManager.OnStoreProductsFetched -= changed;
        IAPManager.OnPendingOrderStateChanged -= changed;
    }
}
