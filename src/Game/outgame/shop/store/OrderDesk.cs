using Engine;

namespace OutGame.IAP;

/// <summary>Hears what the store says of orders, and sends each on its way.</summary>
sealed class OrderDesk(IAPManager iap)
{
    /// <summary>
    /// The orders that were open when the store first named any. The player may have been told of them before the game
    /// was last closed.
    /// </summary>
    HashSet<string>? _older;

    public void Listen(IStore store)
    {
        store.PurchasesFetched += Fetched;
        store.PurchasesFetchFailed += static reason =>
            Log.Warning($"[store] the open orders could not be read: {reason}");
        store.PurchasePending += Paid;
        store.PurchaseConfirmed += Confirmed;
        store.PurchaseFailed += Failed;
        store.PurchaseDeferred += Deferred;
    }

    /// <summary>Reads the memberships anew after an order that may have changed them.</summary>
    public static void ReadMemberships(string product)
    {
        if (IAPManager.IsMembershipProduct(product))
            ShopManager.Instance.Members.Read(force: true).Watch("reading the memberships");
    }

    void Fetched(StoreOrders? open)
    {
        if (open is null)
            return;
        _older ??= [.. open.Pending.Select(static order => order.TransactionId)];
        foreach (StoreOrder order in open.Deferred)
            iap.Orders.Note(order, IdOf(order));
        iap.Orders.Prune([.. open.Pending, .. open.Deferred], IdOf);
        foreach (StoreOrder order in open.Pending.Where(static order => order.StoreProductId is not null))
            Paid(order);
    }

    /// <summary>Lets the server give what was paid for, just now or before the game was last closed.</summary>
    void Paid(StoreOrder order)
    {
        if (order.StoreProductId is null)
        {
            Log.Warning("[store] an order doesn't say what was bought");
            GiveUp(product: "", StoreMessages.NoProduct);
            return;
        }
        string product = IdOf(order);
        iap.Orders.Note(order, product);
        // The store may speak of a fresh order twice.
        if (!iap.Orders.TryBeginCheck(order))
            return;
        FirebaseIapVerifyKind kind =
            IAPManager.IsMembershipProduct(product) ? FirebaseIapVerifyKind.Membership
            : iap.Passes.IsPass(product) ? FirebaseIapVerifyKind.BattlePass
            : FirebaseIapVerifyKind.General;
        bool isOlder = _older?.Contains(order.TransactionId) == true;
        iap.Check.Verify(order, kind, product, isOlder).Watch("asking for what was paid");
    }

    void Confirmed(StoreOrder order, string? problem)
    {
        string product = IdOf(order);
        if (problem is not null)
        {
            // The goods are given by now. The store will name this order again, and then it is confirmed again.
            Log.Warning($"[store] an order of {product} could not be confirmed: {problem}");
            iap.Orders.Note(order, product);
            return;
        }
        bool isPackage = iap.Catalog.Find(product) is not null;
        iap.Orders.Settle(order, product, isPackage);
        if (isPackage)
            CountPackages().Watch("reading the packages after a purchase");
        iap.Store.FetchPurchases();
    }

    /// <summary>Reads how many are left of each package, and which are still offered.</summary>
    async Task CountPackages()
    {
        await ShopManager.Instance.Packages.Read(isForced: true);
        await iap.ReloadPackageCatalogAsync(forceRefresh: true);
        // Also without an answer, or the package could not be bought again.
        iap.Orders.PackagesCounted();
    }

    void Failed(StoreOrder order, StoreFailure why)
    {
        string product = IdOf(order);
        // Stores say in many ways that an order is still open, such as "ITEM_ALREADY_OWNED".
        bool isStillOpen = why.IsStillOpen || why.Details.Contains("already", StringComparison.OrdinalIgnoreCase);
        Log.Info($"[store] {product} was not bought: {why.Details}");
        if (isStillOpen)
            iap.Store.FetchPurchases();
        else
            iap.Passes.Forget(product);
        // It may be refused because the player has bought it on another device.
        if (iap.Catalog.Find(product) is not null)
            CountPackages().Watch("reading the packages after a refusal");
        // Whoever has paid for it before must not read that he has paid nothing.
        GiveUp(product, isStillOpen ? StoreMessages.StillOpen : StoreMessages.NotPaid);
    }

    void Deferred(StoreOrder order)
    {
        string product = IdOf(order);
        iap.Orders.Note(order, product);
        GiveUp(product, StoreMessages.StillOpen);
    }

    /// <summary>Ends a purchase that has brought nothing so far, so that the player can buy again.</summary>
    void GiveUp(string product, string message)
    {
        iap.Flow.End(product);
        ReadMemberships(product);
        PurchaseFlow.ShowFailure(message);
    }

    /// <summary>Empty when the store doesn't say what the order was for.</summary>
    string IdOf(StoreOrder order) => iap.Catalog.IdOf(order.StoreProductId ?? "");
}
