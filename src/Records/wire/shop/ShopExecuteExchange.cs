/// <summary>Trades things of the account for others, at the price of an offer of the exchange.</summary>
public sealed class ShopExecuteExchangeRequestFb
{
    public string exchangeId = "";
    public string pageId = "";
    public int slotIndex;
    public int quantity;
    public string idempotencyKey = "";
    public string appVersion = "";
    public string currencyAccountId = "";

    /// <summary>How long ago the player has made it. Without a line, the server hears of it late.</summary>
    public int secondsAgo;
}

public sealed class ShopExecuteExchangeResponseFb
{
    public bool ok;
    public string error = "";
    public bool idempotent;
    public string exchangeId = "";
    public int purchasedCount;
    public int maxPurchasePerUser;

    // -1 when the answer doesn't say.
    public int remainingPurchaseCount = -1;
    public int eventCoin = -1;
    public string currencyAccountId = "";

    /// <summary>Counts only with the flag below.</summary>
    public int currencyBalance;
    public bool hasCurrencyBalance;
}
