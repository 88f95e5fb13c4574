using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// Asks our server to give what was paid for. Until it has, the order stays open in the store, for the account that has
/// paid, and <see cref="IStore"/> names it again.
/// </summary>
sealed class OrderCheck(IAPManager iap)
{
    /// <summary>The store's name in all that is asked about orders. The list of packages has another one.</summary>
    public const string Platform = "google";

    const int Tries = 3;
    const float PauseSeconds = 1.5f;

    /// <summary>
    /// The keys of orders that the server may have given without being heard. It will say that it was long ago, but the
    /// player hasn't seen any of it.
    /// </summary>
    readonly HashSet<string> _unheard = [];

    /// <summary>The keys of orders that the player has been told of. The store may name them again.</summary>
    readonly HashSet<string> _told = [];

    /// <param name="isOlder">The order may have been given before this start of the game.</param>
    public async Task Verify(StoreOrder order, FirebaseIapVerifyKind kind, string product, bool isOlder)
    {
        string? failure = StoreMessages.Unknown;
        try
        {
            failure = await Ask(order, kind, product, isOlder);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[store] an order of {product} could not be given", problem);
        }
        iap.Orders.EndCheck(order);
        iap.Flow.End(product);
        if (failure is not null)
            PurchaseFlow.ShowFailure(failure);
    }

    /// <summary>
    /// Asks the server to give an order. Null when it was given, otherwise the message that says why not.
    /// </summary>
    async Task<string?> Ask(StoreOrder order, FirebaseIapVerifyKind kind, string product, bool isOlder)
    {
        StoreReceipt receipt = StoreReceipt.Of(order);
        string key = receipt.Data.purchaseToken.Length > 0 ? receipt.Data.purchaseToken : order.TransactionId;
        if (receipt.IsOfTestStore || key.Length == 0)
        {
            Log.Warning($"[store] an order of {product} proves no payment");
            OrderDesk.ReadMemberships(product);
            return StoreMessages.CheckFailed;
        }
        // An unheard one would count as an earlier purchase of the same pack.
        if (IAPManager.IsShineCrystalFixedTierInternalProductId(product) && !_unheard.Contains(key))
            await SaveLoadDataManager.Instance.GemPacks.Read();
        IapVerifyPurchaseRequest asked = Write(order, receipt.Data, key, product);
        if (kind == FirebaseIapVerifyKind.BattlePass)
            asked.passId = iap.Passes.PassOf(product);
        ServerAnswer<IapVerifyPurchaseResponse> said = await Send(asked);
        if (said.Granted is not { } answer)
            return said.IsUnanswered ? StoreMessages.Unreachable : StoreMessages.CheckFailed;
        switch (answer.status)
        {
            case "granted" or "already_granted":
                // A request that arrives twice is answered as if the order had been given long ago.
                bool isFirst = _told.Add(key) && !isOlder;
                bool isNew = _unheard.Remove(key) || isFirst || answer.status == "granted";
                return await iap.Grant.Take(new(order, kind, asked, answer, isNew), said.Asked);
            case "rejected_other_uid":
                return StoreMessages.OfOther;
            default:
                Log.Warning($"[store] an order of {product} is \"{answer.status}\"");
                return StoreMessages.CheckFailed;
        }
    }

    /// <param name="key">What proves the payment to the store.</param>
    static IapVerifyPurchaseRequest Write(StoreOrder order, StoreReceipt.Purchase paid, string key, string product) =>
        new()
        {
            platform = Platform,
            purchaseToken = key,
            storeProductId = paid.productId.Length > 0 ? paid.productId : order.StoreProductId ?? "",
            internalProductId = product,
            orderId = paid.orderId,
            packageName = paid.packageName,
            rawReceipt = order.Receipt,
            idempotencyKey = StoreReceipt.KeyOf(Platform, key),
            appVersion = Application.Version,
        };

    async Task<ServerAnswer<IapVerifyPurchaseResponse>> Send(IapVerifyPurchaseRequest asked)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        for (int tried = 1; ; tried++)
        {
            ServerAnswer<IapVerifyPurchaseResponse> answer = await BackendClient.Ask(
                BackendClients.Iap.VerifyPurchaseAsync(asked, CancellationToken.None)
            );
            if (answer.IsUnanswered)
                _unheard.Add(asked.purchaseToken);
            if (!answer.IsUnanswered || tried == Tries)
                return answer;
            await Task.Delay(TimeSpan.FromSeconds(PauseSeconds * tried), Game.Current.Clock);
            AccountScopedCacheCoordinator.ThrowIfLeft(account);
        }
    }
}

public enum FirebaseIapVerifyKind
{
    General = 0,
    Membership = 1,
    BattlePass = 2,
}
