using Engine;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// The store of our own server, in which nobody pays real money. If the server has closed it, it knows all products and
/// sells none. It looks for news of open orders by itself.
/// </summary>
sealed class ServerStore : IStore
{
    const float FirstPauseSeconds = 30,
        LongestPauseSeconds = 600;

    readonly Dictionary<string, StoreProductFb> _products = new(StringComparer.Ordinal);
    string _profileId = "";
    float _pauseSeconds = FirstPauseSeconds;

    /// <summary>In real time. Endless while nobody waits for news.</summary>
    double _nextLook = double.PositiveInfinity;

    public event Action<string>? Disconnected;
    public event Action? ProductsFetched;
    public event Action<IReadOnlyList<string>, string>? ProductsFetchFailed;
    public event Action<StoreOrders?>? PurchasesFetched;
    public event Action<string>? PurchasesFetchFailed;
    public event Action<StoreOrder>? PurchasePending;
    public event Action<StoreOrder, string?>? PurchaseConfirmed;
    public event Action<StoreOrder, StoreFailure>? PurchaseFailed;
    public event Action<StoreOrder>? PurchaseDeferred;

    static StoreBackendClient Server => BackendClients.Store;

    public StoreProduct? Find(string storeProductId) =>
        _products.GetValueOrDefault(storeProductId) is not { } product
            ? null
            : new(
                product.productId,
                product.title,
                product.isForSale,
                product.price,
                Game.Of<Texts>().Get(product.isForSale ? "store.trial" : "store.not_for_sale"),
                product.currency
            );

    /// <summary>Our server knows by itself whose order it is.</summary>
    public void Bind(string? accountId, string? profileId) => _profileId = profileId ?? "";

    /// <summary>There is nothing to connect, since the game's own line leads to this store.</summary>
    public Task Connect() => Task.CompletedTask;

    public void FetchProducts(IReadOnlyList<StoreProductDefinition> products) =>
        Begin(async () =>
        {
            List<string> ids = [.. products.Select(static product => product.StoreId)];
            ServerAnswer<StoreGetProductsResponse> answer = await BackendClient.Ask(
                Server.GetProductsAsync(new() { productIds = ids }, CancellationToken.None)
            );
            if (answer.Granted is { } told)
            {
                foreach (StoreProductFb product in told.products)
                    _products[product.productId] = product;
                ProductsFetched?.Invoke();
            }
            else if (_products.Count == 0)
                Disconnected?.Invoke($"{answer}");
            else
                ProductsFetchFailed?.Invoke(ids, $"{answer}");
        });

    public void FetchPurchases() =>
        Begin(async () =>
        {
            ServerAnswer<StoreGetOrdersResponse> answer = await BackendClient.Ask(
                Server.GetOrdersAsync(CancellationToken.None)
            );
            if (answer.Granted?.orders is not { } open)
            {
                PurchasesFetchFailed?.Invoke($"{answer}");
                // Some order may be paid by now, so the question is repeated.
                LookAgain(null);
                return;
            }
            PurchasesFetched?.Invoke(
                new(
                    [.. open.Where(static order => order.secondsToPay == 0).Select(Read)],
                    [.. open.Where(static order => order.secondsToPay > 0).Select(Read)]
                )
            );
            if (open.Count > 0)
                LookAgain(
                    open.Where(static order => order.secondsToPay > 0).Min(static order => (float?)order.secondsToPay)
                );
        });

    public void Buy(string storeProductId) =>
        Begin(async () =>
        {
            string profile = _profileId;
            var order = new StoreOrder(storeProductId);
            TrialAnswer said = await TrialStorePopup.Ask(Find(storeProductId));
            if (said == TrialAnswer.Cancel)
            {
                PurchaseFailed?.Invoke(order, new("the player has said no"));
                return;
            }
            var pay = new StorePayRequest
            {
                productId = storeProductId,
                isLater = said == TrialAnswer.Later,
                profileId = profile,
                idempotencyKey = $"{Guid.NewGuid():N}",
            };
            ServerAnswer<StorePayResponse> answer = await BackendClient.Ask(
                Server.PayAsync(pay, CancellationToken.None)
            );
            if (answer.Refused is { } reason)
                PurchaseFailed?.Invoke(order, new(reason, IsStillOpen: reason == "ERR_ALREADY_PAID"));
            else if (answer.Granted is not { } granted)
                NobodyKnows();
            else if (granted.order.secondsToPay > 0)
            {
                PurchaseDeferred?.Invoke(Read(granted.order));
                LookAgain(granted.order.secondsToPay);
            }
            else if (said == TrialAnswer.LoseAnswer)
                NobodyKnows();
            else
            {
                PurchasePending?.Invoke(Read(granted.order));
                // The goods may not come, if nobody answers the game that asks for them.
                LookAgain(null);
            }

            // The order may be paid or not. The next look at the open orders will tell.
            void NobodyKnows()
            {
                PurchaseDeferred?.Invoke(order);
                LookAgain(null);
            }
        });

    public void Confirm(StoreOrder order) =>
        Begin(async () =>
        {
            ServerAnswer<StoreConfirmResponse> answer = await BackendClient.Ask(
                Server.ConfirmAsync(new() { transactionId = order.TransactionId }, CancellationToken.None)
            );
            string? problem = answer.Granted is null ? $"{answer}" : null;
            PurchaseConfirmed?.Invoke(order, problem);
            if (problem is null)
                _pauseSeconds = FirstPauseSeconds;
            else
                LookAgain(null);
        });

    static StoreOrder Read(StoreOrderFb order) => new(order.productId, order.transactionId, order.receipt);

    /// <summary>
    /// Begins one step later, since the events of a store must never be raised inside the call that causes them.
    /// </summary>
    static void Begin(Func<Task> work)
    {
        Later().Watch("the store");

        async Task Later()
        {
            await Task.Yield();
            await work();
        }
    }

    /// <summary>Only the soonest look counts: it sees all orders, and says when the next one is due.</summary>
    /// <param name="seconds">How long until there will be news. Null for a pause that grows each time.</param>
    void LookAgain(float? seconds)
    {
        float pause = seconds ?? _pauseSeconds;
        double look = Game.Current.Clock.RealTime + pause;
        if (look >= _nextLook)
            return;
        _nextLook = look;
        if (seconds is null)
            _pauseSeconds = Math.Min(_pauseSeconds * 2, LongestPauseSeconds);
        Wait().Watch("looking at the orders again");

        async Task Wait()
        {
            await Task.Delay(TimeSpan.FromSeconds(pause), Game.Current.Clock);
            if (look != _nextLook)
                return;
            _nextLook = double.PositiveInfinity;
            FetchPurchases();
        }
    }
}
