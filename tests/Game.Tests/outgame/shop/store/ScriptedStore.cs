/*
 * Stands in for the platform's store in tests. The game's calls are only written down, and nothing
 * comes back by itself: a test has to raise the matching event through Fetched, Fail, Tell, Refuse
 * and the like. That lets a test choose the order of events, repeat one or leave it out.
 */
using OutGame.IAP;

/// <summary>A store that says what the test wants it to say.</summary>
sealed class ScriptedStore : IStore
{
    public event Action<string>? Disconnected;
    public event Action? ProductsFetched;
    public event Action<IReadOnlyList<string>, string>? ProductsFetchFailed;
    public event Action<StoreOrders?>? PurchasesFetched;
    public event Action<string>? PurchasesFetchFailed;
    public event Action<StoreOrder>? PurchasePending;
    public event Action<StoreOrder, string?>? PurchaseConfirmed;
    public event Action<StoreOrder, StoreFailure>? PurchaseFailed;
    public event Action<StoreOrder>? PurchaseDeferred;

    /// <summary>What the game has asked for: open orders, purchases and confirmations, in their order.</summary>
    public List<string> Calls { get; } = [];
    /// <summary>
    /// Grows with each request and is never emptied here, so tests compare counts or clear it
    /// themselves.
    /// </summary>
    public List<StoreProductDefinition> Asked { get; } = [];
    public (string? Account, string? Profile) Bound { get; private set; }
    /// <summary>
    /// A test puts an unfinished task here to get a store that never connects.
    /// </summary>
    public Task Connection { get; set; } = Task.CompletedTask;
    public Action? Buying { get; set; }

    public void Fetched() => ProductsFetched?.Invoke();

    public void Fail(params string[] products) => ProductsFetchFailed?.Invoke(products, "nobody knows");

    public void Leave() => Disconnected?.Invoke("it is gone");

    /// <summary>
    /// Null can be passed too, but needs a cast to choose between the two forms of Tell.
    /// </summary>
    public void Tell(StoreOrders? open) => PurchasesFetched?.Invoke(open);

    public void Tell(StoreOrder paid) => PurchasePending?.Invoke(paid);

    public void Defer(StoreOrder order) => PurchaseDeferred?.Invoke(order);

    public void Refuse(StoreOrder order, string why) => PurchaseFailed?.Invoke(order, new(why));

    public void Confirmed(StoreOrder order, string? problem = null) => PurchaseConfirmed?.Invoke(order, problem);

    public void Silent() => PurchasesFetchFailed?.Invoke("nobody knows");

    public Task Connect() => Connection;

    public void FetchProducts(IReadOnlyList<StoreProductDefinition> products) => Asked.AddRange(products);

    public void FetchPurchases() => Calls.Add("orders?");

    /// <summary>
    /// Knows each product it is asked for, so a sale never fails here for want of a price.
    /// </summary>
    public StoreProduct? Find(string storeProductId) => new(storeProductId, "", true, 1, "1 coin", "XTS");

    public void Bind(string? accountId, string? profileId) => Bound = (accountId, profileId);

    public void Buy(string storeProductId)
    {
        // Runs before the purchase is noted, so if it throws, Calls shows no purchase.
        Buying?.Invoke();
        Calls.Add("buy " + storeProductId);
    }

    public void Confirm(StoreOrder order) => Calls.Add("confirm " + order.TransactionId);
}
