/// <summary>
/// What can be had for one kind of coin. A price and what it buys stand at the same place of their lists.
/// </summary>
public sealed class ExchangeShopPageData
{
    public string PageId { get; init; } = "";
    public string ShopType { get; init; } = "";
    public bool Enabled { get; init; }
    public int DisplayOrder { get; init; }
    public IReadOnlyList<ExchangeShopItemData> CostItems { get; init; } = [];
    public IReadOnlyList<ExchangeShopItemData> RewardItems { get; init; } = [];

    // When the page opens and ends, in milliseconds since 1970; below 1 for a page that is always there.
    public long EffectiveFromUtcMs { get; init; }
    public long EffectiveUntilUtcMs { get; init; }

    /// <summary>
    /// Names the page's own currency, whose balance only the server keeps. Empty for a page that is paid for with what
    /// the player has in his wallet and bag.
    /// </summary>
    public string CurrencyAccountId { get; init; } = "";
    public int CurrencyBalance { get; private set; }
    public bool HasServerCurrencyBalance { get; private set; }

    public bool IsScopedCurrencyPage => CurrencyAccountId.Length > 0;
    public bool IsForEvent => IsOf(ExchangePage.EventCoins);

    public bool IsOpen =>
        Enabled && !HasEnded && (EffectiveFromUtcMs < 1 || DailyResetPolicy.NowUtcMs >= EffectiveFromUtcMs);
    public bool HasEnded => EffectiveUntilUtcMs >= 1 && DailyResetPolicy.NowUtcMs >= EffectiveUntilUtcMs;

    /// <summary>
    /// The coin whose balance the page shows: that of its first price. Null when this release knows none of them.
    /// </summary>
    public ItemIDType? Coin =>
        CostItems
            .Select(static cost => AccountItems.ItemOf(cost.ItemKey))
            .FirstOrDefault(static item => item is not null);

    public IEnumerable<(ExchangeShopItemData Cost, ExchangeShopItemData Reward)> Offers => CostItems.Zip(RewardItems);

    public bool IsOf(string shopType) => ShopType.Equals(shopType, StringComparison.OrdinalIgnoreCase);

    public void TakeBalance(int balance)
    {
        CurrencyBalance = balance;
        HasServerCurrencyBalance = true;
    }
}
