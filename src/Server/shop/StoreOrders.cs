namespace Server;

/// <summary>The orders of the store. An order stays open until the game has confirmed that it was delivered.</summary>
sealed class StoreOrders
{
    const string NotForSale = "ERR_NOT_FOR_SALE",
        StillOpen = "ERR_ALREADY_PAID",
        TooOften = "ERR_PURCHASE_LIMIT";

    /// <summary>How many settled orders are kept, in case another device asks about them.</summary>
    const int SettledOrders = 100;

    public List<StoreOrder> orders = [];

    public static StoreOrder? Find(Account account, string token) =>
        account.Get<StoreOrders>().orders.Find(order => order.token == token);

    [Function("storePay", KnowsRepeats = true)]
    static StorePayResponse Pay(Account account, StorePayRequest asked)
    {
        List<StoreOrder> orders = account.Get<StoreOrders>().orders;
        if (asked.idempotencyKey.Length > 0 && orders.Find(order => order.key == asked.idempotencyKey) is { } before)
            return new() { ok = true, order = before.Tell(account) };
        if (Wares.Order(account, asked.productId) is not { } order)
            return new() { error = NotForSale };
        if (orders.Exists(other => other.IsOpen && other.product == order.product))
            return new() { error = StillOpen };
        if (!PackageCounts.TryCount(account, order.product, asked.profileId))
            return new() { error = TooOften };
        order.id = $"{Guid.NewGuid():N}";
        order.token = StoreOrder.MakeToken(account);
        order.key = asked.idempotencyKey;
        order.paidAtMs = account.NowMs + (asked.isLater ? account.Economy.store.laterSeconds * 1000L : 0);
        orders.Add(order);
        return new() { ok = true, order = order.Tell(account) };
    }

    [Function("storeGetOrders")]
    static StoreGetOrdersResponse Get(Account account) =>
        new()
        {
            orders =
            [
                .. account
                    .Get<StoreOrders>()
                    .orders.Where(static order => order.IsOpen)
                    .Select(order => order.Tell(account)),
            ],
        };

    [Function("storeConfirm")]
    static StoreConfirmResponse Confirm(Account account, StoreConfirmRequest asked)
    {
        // An order that wasn't delivered can't be confirmed, or the player would lose what was paid for.
        if (Find(account, asked.transactionId) is not { grantedAtMs: > 0 } order)
            return new();
        if (order.IsOpen)
            order.confirmedAtMs = account.NowMs;
        List<StoreOrder> orders = account.Get<StoreOrders>().orders;
        HashSet<StoreOrder> old = [.. orders.Where(static one => !one.IsOpen).SkipLast(SettledOrders)];
        orders.RemoveAll(old.Contains);
        return new() { ok = true };
    }
}
