using Engine;

namespace OutGame.IAP;

/// <summary>
/// Opens the store, and asks it for the price and title of all our products. Several callers may wait for the opening,
/// which ends after half a minute at most.
/// </summary>
sealed class StoreShelf(IAPManager iap)
{
    const float LongestOpeningSeconds = 30;

    readonly HashSet<string> _requested = new(StringComparer.Ordinal);
    TaskCompletionSource<bool>? _opening;
    bool _isListening;

    public bool IsOpen { get; private set; }

    /// <summary>Opens the store. False when it stays closed, which is usual without a network.</summary>
    public async Task<bool> TryOpen()
    {
        try
        {
            await Open();
        }
        catch (Exception problem) when (problem is InvalidOperationException or TimeoutException)
        {
            Log.Warning($"[store] it isn't open: {problem.Message}");
        }
        return IsOpen;
    }

    /// <exception cref="InvalidOperationException">
    /// The store knows none of the products. It may also fail with what the store says, or with a time-out.
    /// </exception>
    public async Task Open()
    {
        if (IsOpen)
        {
            if (iap.Catalog.IsCurrent)
                return;
            await iap.ReloadPackageCatalogAsync(forceRefresh: false);
            // If another account plays by now, it may have open orders of its own.
            iap.Store.FetchPurchases();
            return;
        }
        if (_opening is { } running)
        {
            bool hasOpened = await running.Task;
            if (!hasOpened)
                throw new InvalidOperationException("IAP initialization failed while waiting.");
            return;
        }
        TaskCompletionSource<bool> opening = _opening = new(TaskCreationOptions.RunContinuationsAsynchronously);
        try
        {
            await Begin(opening).WaitAsync(TimeSpan.FromSeconds(LongestOpeningSeconds), Game.Current.Clock);
            if (!IsOpen)
                throw new InvalidOperationException("IAP initialization failed.");
        }
        finally
        {
            _opening = null;
            opening.TrySetResult(IsOpen);
        }
    }

    /// <summary>Asks about packages that weren't offered when the store was opened.</summary>
    public void FetchNew()
    {
        if (!IsOpen)
            return;
        List<StoreProductDefinition> products =
        [
            .. iap
                .Catalog.All.Select(Define)
                .Where(product => !_requested.Contains(product.StoreId))
                .DistinctBy(static product => product.StoreId),
        ];
        if (products.Count > 0)
            Fetch(products);
    }

    /// <summary>Finds a product. Null when the store doesn't know it, or hasn't said so yet.</summary>
    public StoreProduct? Find(string id) => IsOpen ? iap.Store.Find(StoreIdOf(id)) : null;

    public string PriceOf(string id) =>
        Find(id) is { } product && !string.IsNullOrWhiteSpace(product.PriceText) ? product.PriceText : "-";

    public string StoreIdOf(string id) => iap.Catalog.Find(id)?.StoreProductId ?? id;

    async Task Begin(TaskCompletionSource<bool> opening)
    {
        // Even without an answer, the products that are always sold can be bought.
        await iap.Catalog.Read(isForced: false);
        List<StoreProductDefinition> products = List();
        Listen();
        await iap.Store.Connect();
        Fetch(products);
        await opening.Task;
    }

    void Fetch(List<StoreProductDefinition> products)
    {
        _requested.UnionWith(products.Select(static product => product.StoreId));
        iap.Store.FetchProducts(products);
    }

    /// <summary>
    /// Lists all products. Where two have the same name in the store, the first one decides the type.
    /// </summary>
    List<StoreProductDefinition> List()
    {
        var products = new List<StoreProductDefinition>();
        foreach (string id in IAPManager.FixedCurrencyProductIds)
            Add(new(StoreIdOf(id), StoreProductType.Consumable));
        foreach (PackageEntry package in iap.Catalog.All)
            if (!IAPManager.IsAlwaysThere(package.Id))
                Add(Define(package));
        Add(new(StoreIdOf(IAPManager.Product_AdRemoval), StoreProductType.NonConsumable));
        foreach (PackageEntry package in iap.Catalog.All)
            if (IAPManager.IsRenewableMembership(package.Id))
                Add(Define(package));
        return products;

        void Add(StoreProductDefinition product)
        {
            if (!products.Exists(other => other.StoreId == product.StoreId))
                products.Add(product);
        }
    }

    static StoreProductDefinition Define(PackageEntry package) =>
        new(
            package.StoreProductId,
            package.ProductType == nameof(StoreProductType.NonConsumable)
                ? StoreProductType.NonConsumable
                : StoreProductType.Consumable
        );

    void Listen()
    {
        if (_isListening)
            return;
        _isListening = true;
        IStore store = iap.Store;
        store.ProductsFetched += Fetched;
        store.ProductsFetchFailed += Missing;
        store.Disconnected += Disconnected;
        iap.Desk.Listen(store);
    }

    void Fetched()
    {
        bool wasOpen = IsOpen;
        IsOpen = true;
        _opening?.TrySetResult(true);
        StoreNews.Now.TellProducts();
        // Asks for orders that were paid before the game was closed, also when nobody waits for the store any more.
        if (!wasOpen)
            iap.Store.FetchPurchases();
    }

    void Missing(IReadOnlyList<string> products, string reason)
    {
        // The products are asked for again when the shop is opened the next time.
        _requested.ExceptWith(products);
        Log.Warning($"[store] nothing is known of {string.Join(", ", products)}: {reason}");
        // All other products can still be bought.
        _opening?.TrySetResult(IsOpen);
    }

    void Disconnected(string reason)
    {
        Log.Warning($"[store] it can't be reached: {reason}");
        _opening?.TrySetResult(false);
    }
}
