using System.Security.Cryptography;
using System.Text;
using Engine;

namespace OutGame.IAP;

/// <summary>
/// Orders that are paid, but whose goods the player hasn't got yet. Until he has, their products can't be bought again.
/// A package also has to wait until the shop knows how many are left of it.
/// </summary>
sealed class PendingOrders(IAPManager iap)
{
    /// <summary>By product: the keys of its open orders. A product without any isn't listed.</summary>
    readonly Dictionary<string, HashSet<string>> _keys = new(StringComparer.Ordinal);

    readonly HashSet<string> _untilShopKnows = new(StringComparer.Ordinal),
        _underWay = new(StringComparer.Ordinal);

    /// <summary>An order has the same key each time that the store tells of it.</summary>
    public static string KeyOf(StoreOrder order) =>
        order.TransactionId.Length > 0 ? order.TransactionId
        : order.Receipt.Length > 0
            ? "receipt_" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(order.Receipt)))
        : "store_" + (order.StoreProductId ?? "<unknown>");

    /// <summary>
    /// Whether an order is settled, since the store no longer lists it. A key that could belong to any order of the
    /// product is dropped only when none of them is listed.
    /// </summary>
    public static bool ShouldPrunePendingOrderKey(
        string orderKey,
        bool keyPresentInFetchSnapshot,
        bool productHasAnyFetchedOrder
    ) => IsAnonymous(orderKey) ? !productHasAnyFetchedOrder : !keyPresentInFetchSnapshot;

    public bool IsWaiting(string? product) =>
        !string.IsNullOrEmpty(product) && (_keys.ContainsKey(product) || _untilShopKnows.Contains(product));

    public void Mark(string product, string key)
    {
        if (product.Length == 0)
            return;
        bool wasWaiting = IsWaiting(product);
        if (!_keys.TryGetValue(product, out HashSet<string>? keys))
            _keys[product] = keys = new(StringComparer.Ordinal);
        if (keys.Add(key) && !wasWaiting)
            StoreNews.Now.TellOrders();
    }

    /// <summary>Begins to give an order. False while the server is being asked about it already.</summary>
    public bool TryBegin(StoreOrder order) => _underWay.Add(KeyOf(order));

    public void End(StoreOrder order) => _underWay.Remove(KeyOf(order));

    /// <summary>Notes that the goods of an order were given, and that the store knows it.</summary>
    public void Confirmed(StoreOrder order, string product)
    {
        End(order);
        bool isPackage = iap.Catalog.Find(product) is not null;
        if (isPackage)
            _untilShopKnows.Add(product);
        string key = KeyOf(order);
        // An anonymous key may stand for another order, too. It stays until the store has listed what is still open.
        if (!IsAnonymous(key) && _keys.TryGetValue(product, out HashSet<string>? keys))
        {
            keys.Remove(key);
            if (keys.Count == 0)
                _keys.Remove(product);
            if (!IsWaiting(product))
                StoreNews.Now.TellOrders();
        }
        // The question is sent only now, since an earlier answer would come before anybody waits for it.
        if (isPackage)
            ReadLeft().Watch("reading the packages after a purchase");
    }

    /// <summary>Forgets all orders that the store no longer lists, since they are settled.</summary>
    /// <param name="open">By product: the keys of the orders that the store lists.</param>
    public void Prune(ILookup<string, string> open)
    {
        bool isNews = false;
        foreach ((string product, HashSet<string> keys) in _keys.ToList())
        {
            isNews |=
                keys.RemoveWhere(key =>
                    ShouldPrunePendingOrderKey(key, open[product].Contains(key), open.Contains(product))
                ) > 0;
            if (keys.Count == 0)
                _keys.Remove(product);
        }
        if (isNews)
            StoreNews.Now.TellOrders();
    }

    /// <summary>Notes that the shop knows now how many are left of all packages.</summary>
    public void Released()
    {
        if (_untilShopKnows.Count == 0)
            return;
        _untilShopKnows.Clear();
        StoreNews.Now.TellOrders();
    }

    /// <summary>
    /// Forgets everything, since another account plays from now on. The store keeps the orders for the account that has
    /// paid.
    /// </summary>
    public void Forget()
    {
        _keys.Clear();
        _untilShopKnows.Clear();
        _underWay.Clear();
        StoreNews.Now.TellOrders();
    }

    /// <summary>Reads how many are left of each package, and which are still offered.</summary>
    async Task ReadLeft()
    {
        await ShopManager.Instance.Packages.Read(isForced: true);
        await iap.ReloadPackageCatalogAsync(forceRefresh: true);
        // Also without an answer, or the package could not be bought again.
        Released();
    }

    static bool IsAnonymous(string key) =>
        key.StartsWith("store_", StringComparison.Ordinal) || key.StartsWith("sku_", StringComparison.Ordinal);
}
