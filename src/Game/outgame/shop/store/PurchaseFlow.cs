using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// Leads a purchase from the player's tap to the store, which then asks for the money. There is one purchase at a time,
/// and a loading wheel turns until it ends: when the goods are there, nothing was bought, or nobody knows yet.
/// </summary>
sealed class PurchaseFlow(IAPManager iap)
{
    /// <summary>The purchase that is under way.</summary>
    Purchase? _current;

    /// <param name="period">The weeks to which the package is bound, if it is.</param>
    /// <param name="pass">The pass that the product opens, if it does.</param>
    public async Task Buy(string? product, string? period = null, string? pass = null)
    {
        string id = product ?? "";
        if (Refuse(id, period) is { } refusal)
        {
            ShowFailure(refusal);
            return;
        }
        Purchase purchase = _current = new(id, new SlowWait(0));
        try
        {
            Obstacle? obstacle = await Prepare(purchase, period);
            if (obstacle is not null)
                Stop(purchase, obstacle);
            else if (_current == purchase)
            {
                if (pass is not null)
                    iap.Passes.Keep(pass, id);
                // Also without an intent, or the store would send that of an earlier purchase with this order.
                iap.Store.Bind(
                    purchase.Intent is null
                        ? null
                        : PickupPackagePolicy.BuildGoogleObfuscatedAccountId(AuthRuntimeContext.Uid),
                    purchase.Intent
                );
                iap.Store.Buy(iap.Shelf.StoreIdOf(id));
            }
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[store] {id} could not be bought", problem);
            Stop(purchase, new(StoreMessages.Unknown));
        }
    }

    /// <summary>Ends the purchase of a product. Any other one goes on.</summary>
    /// <param name="product">
    /// Empty for whatever the player is buying. The store may not say what an order was for, and a purchase that never
    /// ends would keep him from buying anything.
    /// </param>
    public void End(string product)
    {
        if (_current is { } purchase && (product.Length == 0 || purchase.Product == product))
            End(purchase);
    }

    /// <param name="key">A key of the game's own texts. Anything else isn't for players.</param>
    public static void ShowFailure(string key) => SystemMessages.Refuse(key);

    /// <summary>
    /// Says why a product can't be bought now; null when it can. The store is asked again for an order that is open.
    /// </summary>
    string? Refuse(string product, string? period)
    {
        bool isPickup =
                iap.TryGetPackage(product, out PackageEntry? package) && PickupPackagePolicy.IsPickup(package.Category),
            hasPeriod = !string.IsNullOrEmpty(period);
        if (isPickup != hasPeriod)
            return StoreMessages.NotForSale;
        if (isPickup && PickupPackagePolicy.Find(product, period) is null)
            return StoreMessages.NotForSale;
        if (string.IsNullOrWhiteSpace(product))
            return StoreMessages.NoProduct;
        if (iap.Catalog.IsRefreshing && !IAPManager.IsAlwaysThere(product))
            return StoreMessages.NotForSale;
        if (!ShopManager.Instance.Packages.CanBuy(product))
            return StoreMessages.NotForSale;
        if (iap.Orders.IsWaiting(product))
        {
            // The store is asked once more for the order that was paid.
            if (iap.IsInitialized())
                iap.Store.FetchPurchases();
            return StoreMessages.StillOpen;
        }
        return _current is null ? null : StoreMessages.StillOpen;
    }

    /// <summary>Gets everything ready for the store. Null when it can be asked for the product.</summary>
    async Task<Obstacle?> Prepare(Purchase purchase, string? period)
    {
        if (BackendFeatureFlags.UseGuestPurchaseWarning && await PurchasePreflight.Ask() is { } blocked)
            return blocked;
        bool isOpen = iap.IsInitialized() || await iap.Shelf.TryOpen();
        if (!isOpen)
            return new(StoreMessages.NotOpen);
        bool isForSale =
            iap.IsProductAvailableForPurchase(purchase.Product)
            && (string.IsNullOrEmpty(period) || await TryReserve(purchase, period));
        return isForSale ? null : new(StoreMessages.NotForSale);
    }

    /// <summary>Tells the server for which weeks this order is. It knows them again by its answer.</summary>
    async Task<bool> TryReserve(Purchase purchase, string period)
    {
        var asked = new PreparePickupPackagePurchaseRequest
        {
            internalProductId = purchase.Product,
            periodId = period,
            appVersion = Application.Version,
            platform = OrderCheck.Platform,
            requestId = $"{Guid.NewGuid()}",
        };
        ServerAnswer<PreparePickupPackagePurchaseResponse> told = await BackendClient.Ask(
            BackendClients.Iap.PreparePickupPackagePurchaseAsync(asked, CancellationToken.None)
        );
        if (
            told.Granted is not { } answer
            || purchase.Channel != ReleaseChannelContext.Channel
            || PickupPackagePolicy.Find(purchase.Product, period) is null
            || !Guid.TryParse(answer.intentId, out Guid intent)
            || intent == Guid.Empty
        )
            return false;
        purchase.Intent = $"{intent}";
        return true;
    }

    void Stop(Purchase purchase, Obstacle obstacle)
    {
        if (_current != purchase)
            return;
        End(purchase);
        if (obstacle.Message is { } message)
            ShowFailure(message);
    }

    void End(Purchase purchase)
    {
        _current = null;
        purchase.Wait.Dispose();
    }

    sealed class Purchase(string product, SlowWait wait)
    {
        public string Product => product;
        public SlowWait Wait => wait;
        public string Channel { get; } = ReleaseChannelContext.Channel;

        /// <summary>The server's name for the weeks to which the order is bound. Null for any other product.</summary>
        public string? Intent { get; set; }
    }

    /// <summary>Why a purchase ends before the store is asked.</summary>
    /// <param name="Message">What the player is told. Null when he has decided it himself.</param>
    public sealed record Obstacle(string? Message);
}
