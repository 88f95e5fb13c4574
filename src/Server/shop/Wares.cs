namespace Server;

/// <summary>The products that can be bought for money.</summary>
static class Wares
{
    /// <summary>
    /// Makes an order for a product, which still has to be paid; null if this server doesn't sell it.
    /// </summary>
    public static StoreOrder? Order(Account account, string product)
    {
        if (account.Store == StoreMode.Closed)
            return null;
        if (FixedProducts.Find(product) is { } pack)
            return new() { product = product, gifts = [new() { item = pack.Item, count = pack.Count }] };
        return account.Content.Find<StorePackage>(product) is { } package
            ? new()
            {
                product = product,
                gifts = [.. package.gifts],
                pass = Pass.IdNow(account, package.pass),
                membership = account.Economy.memberships.Find(one => one.product == product)?.id ?? "",
            }
            : null;
    }

    [Function("storeGetProducts")]
    static StoreGetProductsResponse Tell(Account account, StoreGetProductsRequest asked) =>
        new() { products = [.. asked.productIds.Select(product => Tell(account, product))] };

    static StoreProductFb Tell(Account account, string product)
    {
        StoreRules rules = account.Economy.store;
        return Order(account, product) is null
            ? new() { productId = product }
            : new()
            {
                productId = product,
                title = account.Content.Find<StorePackage>(product)?.title ?? "",
                price = rules.price,
                currency = rules.currency,
                isForSale = true,
            };
    }
}
