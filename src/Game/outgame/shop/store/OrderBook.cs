using System.Security.Cryptography;
using System.Text;
using Engine;

namespace OutGame.IAP;

/// <summary>
/// Says where each order stands, from the moment in which the store first names it. As long as a product has an order
/// here, it can't be bought again.
/// </summary>
sealed class OrderBook
{
    /// <summary>An order has the same key each time that the store names it.</summary>
    readonly Dictionary<string, Entry> _orders = new(StringComparer.Ordinal);

    public bool IsWaiting(string? product) =>
        !string.IsNullOrEmpty(product) && _orders.Values.Any(order => order.Product == product);

    /// <summary>Notes an order that the store has named.</summary>
    public void Note(StoreOrder order, string product) =>
        Change(() => _orders.TryAdd(KeyOf(order), new(product, IsAnonymous: NumberOf(order) is null)));

    /// <summary>False while the server is being asked for the goods already.</summary>
    public bool TryBeginCheck(StoreOrder order)
    {
        Entry known = _orders[KeyOf(order)];
        if (known.State == OrderState.BeingChecked)
            return false;
        known.State = OrderState.BeingChecked;
        return true;
    }

    /// <summary>Without effect on an order that has come further, or belongs to an account that has left.</summary>
    public void EndCheck(StoreOrder order)
    {
        if (_orders.GetValueOrDefault(KeyOf(order)) is { State: OrderState.BeingChecked } known)
            known.State = OrderState.Open;
    }

    /// <summary>Notes that the player has the goods, and that the store knows it.</summary>
    /// <param name="isPackage">Then the shop must first hear how many are left of it.</param>
    public void Settle(StoreOrder order, string product, bool isPackage) =>
        Change(() =>
        {
            if (isPackage)
                _orders[KeyOf(order)] = new(product, IsAnonymous: false) { State = OrderState.Given };
            else
                _orders.Remove(KeyOf(order));
        });

    /// <summary>Notes that the shop knows now how many are left of all packages.</summary>
    public void PackagesCounted() => Drop(static (_, order) => order.State == OrderState.Given);

    /// <summary>Drops the open orders that the store no longer lists, since they are settled.</summary>
    public void Prune(IReadOnlyCollection<StoreOrder> listed, Func<StoreOrder, string> productOf)
    {
        HashSet<string> keys = [.. listed.Select(KeyOf)],
            products = [.. listed.Select(productOf)];
        // An anonymous one may be any of those that are listed for its product.
        Drop(
            (key, order) =>
                order.State == OrderState.Open
                && !(order.IsAnonymous ? products.Contains(order.Product) : keys.Contains(key))
        );
    }

    /// <summary>
    /// Forgets everything, since another account plays from now on. The store keeps the orders for the account that has
    /// paid.
    /// </summary>
    public void Forget() => Drop(static (_, _) => true);

    /// <summary>Null when the store has said no more than what was bought.</summary>
    static string? NumberOf(StoreOrder order) =>
        order.TransactionId.Length > 0 ? order.TransactionId
        : order.Receipt.Length > 0
            ? "receipt_" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(order.Receipt)))
        : null;

    static string KeyOf(StoreOrder order) => NumberOf(order) ?? "store_" + order.StoreProductId;

    void Drop(Func<string, Entry, bool> isOver) =>
        Change(() =>
        {
            foreach ((string key, Entry order) in _orders.ToList())
                if (isOver(key, order))
                    _orders.Remove(key);
        });

    /// <summary>Tells the screens if another product can be bought afterwards, or no longer.</summary>
    void Change(Action change)
    {
        HashSet<string> before = Waiting();
        change();
        if (!before.SetEquals(Waiting()))
            StoreNews.Now.TellOrders();

        HashSet<string> Waiting() => [.. _orders.Values.Select(static order => order.Product)];
    }

    sealed record Entry(string Product, bool IsAnonymous)
    {
        public OrderState State { get; set; }
    }
}

/// <summary>
/// The way of an order. Before it there is only a purchase, which <see cref="PurchaseFlow"/> leads to the store.
/// </summary>
enum OrderState
{
    /// <summary>
    /// Waits for the store, which names it again if need be: nobody has paid yet, our server has given nothing so far,
    /// or the store hasn't confirmed it yet. <see cref="OrderDesk"/> hears that, and has it checked or settles it.
    /// </summary>
    Open,

    /// <summary><see cref="OrderCheck"/> asks our server for the goods.</summary>
    BeingChecked,

    /// <summary>
    /// The player has the goods, and the store knows it. The shop doesn't know yet how many are left of that package;
    /// then the order is gone.
    /// </summary>
    Given,
}
