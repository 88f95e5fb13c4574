/// <summary>
/// Which page of an event somebody wants to see, told by its name, its money or its coin. All blank, any will do.
/// </summary>
readonly record struct ExchangeWish(string? Coin, string? Account, string? Page)
{
    /// <param name="pages">Those of events that are open.</param>
    public ExchangeShopPageData? Find(List<ExchangeShopPageData> pages)
    {
        string? page = Page;
        string? account = Account;
        ItemIDType? coin = AccountItems.ItemOf(Coin);
        if (!string.IsNullOrWhiteSpace(page) && pages.Find(one => one.PageId == page.Trim()) is { } named)
            return named;
        if (!string.IsNullOrWhiteSpace(account))
            return pages.Find(one => one.CurrencyAccountId == account.Trim());
        if (coin is null)
            return string.IsNullOrWhiteSpace(page) && string.IsNullOrWhiteSpace(Coin) ? pages.FirstOrDefault() : null;
        // One with money of its own is another event's, unless there is nothing else.
        return pages.Find(one => !one.IsScopedCurrencyPage && IsPaidWith(one, coin))
            ?? pages.Find(one => IsPaidWith(one, coin));
    }

    static bool IsPaidWith(ExchangeShopPageData page, ItemIDType? coin) =>
        page.CostItems.Any(cost => AccountItems.ItemOf(cost.ItemKey) == coin);
}
