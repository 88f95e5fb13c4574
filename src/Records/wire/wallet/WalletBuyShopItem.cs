/// <summary>Buys in the shop at the server's price.</summary>
public sealed class WalletBuyShopItemRequest
{
    public string itemType = "";
    public int quantity;
    public string idempotencyKey = "";
}

public sealed class WalletBuyShopItemResponse
{
    public bool ok;
    public string error = "";
    public List<WalletBalanceEntry>? entries;
    public bool idempotent;
    public List<WalletRoutedRewardEntry>? inventoryRewards;
}

public sealed class WalletRoutedRewardEntry
{
    public string itemId = "";
    public int count;

    /// <summary>Where it was put, as <see cref="AccountItem.Channel"/> calls it.</summary>
    public string channel = "";

    /// <summary>0 also when the answer doesn't say.</summary>
    public int finalCount;
}
