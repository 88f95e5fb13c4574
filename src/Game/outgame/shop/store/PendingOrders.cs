using System.Security.Cryptography;
using System.Text;
using Engine;

namespace OutGame.IAP;

/// <summary>
/// Orders that are paid, but whose goods the player hasn't got yet. Until he has, their products can't be bought again.
/// A limited package also has to wait until the shop knows how many are left of it.
/// </summary>
sealed class PendingOrders(IAPManager iap)
{
    /// <summary>By product: the keys of its open orders. A product without any isn't listed.</summary>
    readonly Dictionary<string, HashSet<string>> _keys = new(StringComparer.Ordinal);

    readonly HashSet<string> _untilShopKnows = new(StringComparer.Ordinal),
        _underWay = new(StringComparer.Ordinal);

    /// <summary>By product: the question to the shop whose answer is awaited.</summary>
    readonly Dictionary<string, int> _untilPeriodsKnown = new(StringComparer.Ordinal);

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
        !string.IsNullOrEmpty(product)
        && (_keys.ContainsKey(product) || _untilShopKnows.Contains(product) || _untilPeriodsKnown.ContainsKey(product));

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
        bool isLimited =
            iap.TryGetPackage(product, out PackageEntry? package)
            && IAPManager.IsLimitedPackageCategory(package.Category);
        string key = KeyOf(order);
        if (_keys.TryGetValue(product, out HashSet<string>? keys))
        {
            // An anonymous key may stand for another order, too. It stays until the store has listed what is still
            // open.
            if (!IsAnonymous(key))
                keys.Remove(key);
            if (keys.Count == 0)
                _keys.Remove(product);
            if (isLimited && (keys.Count == 0 || IsAnonymous(key)))
                _untilShopKnows.Add(product);
            if (!IsWaiting(product))
                StoreNews.Now.TellOrders();
        }
        // The question is sent only now, since an earlier answer would come before anybody waits for it.
        if (isLimited)
            iap.Grant.ReadLimited(product).Watch("reading the packages after a purchase");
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

    /// <param name="question">The question to the shop whose answer will know of the purchase.</param>
    public void AwaitPeriods(string product, int question)
    {
        _untilPeriodsKnown[product] = question;
        StoreNews.Now.TellOrders();
    }

    public void PeriodsRead(int question)
    {
        List<string> known =
        [
            .. _untilPeriodsKnown
                .Where(wait =>
                    wait.Value <= question && ShopManager.Instance.Packages.Find(wait.Key) is { Pickups: not null }
                )
                .Select(static wait => wait.Key),
        ];
        foreach (string product in known)
            _untilPeriodsKnown.Remove(product);
        if (known.Count > 0)
            StoreNews.Now.TellOrders();
    }

    public void ForgetPeriods() => _untilPeriodsKnown.Clear();

    /// <summary>
    /// Forgets everything, since another account plays from now on. The store keeps the orders for the account that has
    /// paid.
    /// </summary>
    public void Forget()
    {
        _keys.Clear();
        _untilShopKnows.Clear();
        _untilPeriodsKnown.Clear();
        _underWay.Clear();
        StoreNews.Now.TellOrders();
    }

    static bool IsAnonymous(string key) =>
        key.StartsWith("store_", StringComparison.Ordinal) || key.StartsWith("sku_", StringComparison.Ordinal);
}
