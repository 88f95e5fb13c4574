namespace OutGame.IAP;

/// <summary>
/// Where things are sold for money. What comes of a call is told by the events, and never inside the call. An order
/// that was paid stays with the store until it is confirmed, also when the game is killed. Until then the store tells
/// of it from time to time, and each time the game asks for the goods once more.
/// </summary>
public interface IStore
{
    /// <summary>Raised with the reason, for those who read logs.</summary>
    event Action<string>? Disconnected;

    event Action? ProductsFetched;

    /// <summary>Raised with the products that the store doesn't know, and why.</summary>
    event Action<IReadOnlyList<string>, string>? ProductsFetchFailed;

    /// <summary>Raised with all orders that aren't confirmed; with null when the store doesn't know them.</summary>
    event Action<StoreOrders?>? PurchasesFetched;

    event Action<string>? PurchasesFetchFailed;

    /// <summary>Raised when an order is paid, and waits for the game to give what was bought.</summary>
    event Action<StoreOrder>? PurchasePending;

    /// <summary>Raised with what went wrong, or with null.</summary>
    event Action<StoreOrder, string?>? PurchaseConfirmed;

    event Action<StoreOrder, StoreFailure>? PurchaseFailed;

    /// <summary>Raised when nobody knows yet whether the order will be paid.</summary>
    event Action<StoreOrder>? PurchaseDeferred;

    Task Connect();
    void FetchProducts(IReadOnlyList<StoreProductDefinition> products);
    void FetchPurchases();

    /// <summary>Null for a product that was never fetched.</summary>
    StoreProduct? Find(string storeProductId);

    /// <summary>Sends these ids with all orders from now on. Null sends none.</summary>
    void Bind(string? accountId, string? profileId);

    void Buy(string storeProductId);
    void Confirm(StoreOrder order);
}

public sealed record StoreProductDefinition(string StoreId, StoreProductType Type);

public enum StoreProductType
{
    Consumable,
    NonConsumable,
}

/// <param name="Price">0 for what isn't sold.</param>
/// <param name="PriceText">As players read it.</param>
/// <param name="Currency">As in ISO 4217.</param>
public sealed record StoreProduct(
    string StoreId,
    string Title,
    bool IsForSale,
    decimal Price,
    string PriceText,
    string Currency
);

/// <param name="StoreProductId">Null when the store doesn't say what was bought.</param>
/// <param name="Receipt">What the store has to say of it, for our server.</param>
public sealed record StoreOrder(string? StoreProductId, string TransactionId = "", string Receipt = "");

public sealed record StoreOrders(IReadOnlyList<StoreOrder> Pending, IReadOnlyList<StoreOrder> Deferred);

/// <param name="IsStillOpen">An earlier order of the same product waits to be given.</param>
public sealed record StoreFailure(string Details, bool IsStillOpen = false);
