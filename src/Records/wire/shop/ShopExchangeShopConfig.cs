/// <summary>Asks what can be exchanged.</summary>
public sealed class ShopExchangeShopConfigRequest
{
    public string appVersion = "";
}

public sealed class ShopExchangeShopConfigResponse
{
    public bool ok;
    public List<ShopExchangeShopPageFb>? pages;
}

public sealed class ShopExchangeShopPageFb
{
    public string pageId = "";
    public string shopType = "";
    public bool enabled;
    public int displayOrder;
    public List<ShopExchangeShopItemFb>? costItems;
    public List<ShopExchangeShopItemFb>? rewardItems;

    /// <summary>In milliseconds since 1970.</summary>
    public long effectiveUntilMs;
    public long effectiveFromMs;

    /// <summary>The purse that pays on this page.</summary>
    public string currencyAccountId = "";

    /// <summary>Counts only with the flag below.</summary>
    public int currencyBalance;
    public bool hasCurrencyBalance;
}

public sealed class ShopExchangeShopItemFb
{
    public string itemKey = "";
    public int amount;
    public string exchangeId = "";
    public int maxPurchasePerUser;
    public int purchasedCount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int remainingPurchaseCount = -1;
    public bool canPurchase;
}
