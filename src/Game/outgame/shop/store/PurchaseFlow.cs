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

    /// <summary>Whether the store sends the account of an earlier purchase with its orders.</summary>
    bool _isBound;

    /// <param name="period">The weeks to which the package is bound, if it is.</param>
    /// <param name="pass">The pass that the product opens, if it does.</param>
    public async Task Buy(string? product, string? period = null, string? pass = null)
    {
        string channel = ReleaseChannelContext.Channel;
        string id = product ?? "";
        if (Refuse(id, period) is { } refusal)
        {
            ShowFailure(refusal);
            return;
        }
        Purchase purchase = _current = new(id, new SlowWait(0));
        try
        {
            Obstacle? obstacle = await Prepare(id, period, IsSame);
            if (obstacle is not null)
                Stop(purchase, obstacle);
            else if (_current == purchase)
            {
                if (pass is not null)
                    iap.Passes.Keep(pass, id);
                iap.Store.Buy(iap.Shelf.StoreIdOf(id));
            }
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[store] {id} could not be bought", problem);
            Stop(purchase, new(StoreMessages.Unknown));
        }

        bool IsSame() => _current == purchase && channel == ReleaseChannelContext.Channel;
    }

    /// <summary>Ends the purchase of a product. Any other one goes on.</summary>
    /// <param name="product">Null for whatever the player is buying.</param>
    public void End(string? product)
    {
        if (_current is { } purchase && (product is null || purchase.Product == product))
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
    async Task<Obstacle?> Prepare(string product, string? period, Func<bool> isSame)
    {
        if (BackendFeatureFlags.UseGuestPurchaseWarning && await PurchasePreflight.Ask() is { } blocked)
            return blocked;
        bool isOpen = iap.IsInitialized() || await iap.Shelf.TryOpen();
        if (!isOpen)
            return new(StoreMessages.NotOpen);
        if (!iap.IsProductAvailableForPurchase(product))
            return new(StoreMessages.NotForSale);
        if (!string.IsNullOrEmpty(period))
            return await TryBind(product, period, isSame) ? null : new(StoreMessages.NotForSale);
        // Otherwise the store would send the account and weeks of an earlier purchase with this one, too.
        if (_isBound)
            iap.Store.Bind(accountId: null, profileId: null);
        _isBound = false;
        return null;
    }

    /// <summary>
    /// Tells the server for which weeks this order is, and has the store send its answer with the order.
    /// </summary>
    async Task<bool> TryBind(string product, string period, Func<bool> isSame)
    {
        var asked = new PreparePickupPackagePurchaseRequest
        {
            internalProductId = product,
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
            || !isSame()
            || PickupPackagePolicy.Find(product, period) is null
            || !Guid.TryParse(answer.intentId, out Guid intent)
            || intent == Guid.Empty
        )
            return false;
        iap.Store.Bind(PickupPackagePolicy.BuildGoogleObfuscatedAccountId(AuthRuntimeContext.Uid), $"{intent}");
        _isBound = true;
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
    }

    /// <summary>Why a purchase ends before the store is asked.</summary>
    /// <param name="Message">What the player is told. Null when he has decided it himself.</param>
    public sealed record Obstacle(string? Message);
}
