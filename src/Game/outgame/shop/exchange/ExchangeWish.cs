/// <summary>
/// The page of an event that is to be shown, by its name, its own currency or its coin. If all are blank, any page will
/// do.
/// </summary>
readonly record struct ExchangeWish(string? Coin, string? Account, string? Page)
{
    /// <param name="pages">The pages of events that are open.</param>
    public ExchangeShopPageData? Find(List<ExchangeShopPageData> pages)
    {
        string page = Page?.Trim() ?? "",
            account = Account?.Trim() ?? "";
        if (page.Length > 0 && pages.Find(one => one.PageId == page) is { } named)
            return named;
        if (account.Length > 0)
            return pages.Find(one => one.CurrencyAccountId == account);
        if (AccountItems.ItemOf(Coin) is not { } coin)
        {
            bool isAnyWished = page.Length == 0 && string.IsNullOrWhiteSpace(Coin);
            return isAnyWished ? pages.FirstOrDefault() : null;
        }
        // A page with a currency of its own belongs to another event, so it comes last.
        return pages.Find(one => !one.IsScopedCurrencyPage && IsPaidWith(one, coin))
            ?? pages.Find(one => IsPaidWith(one, coin));
    }

    static bool IsPaidWith(ExchangeShopPageData page, ItemIDType coin) =>
        page.CostItems.Any(cost => AccountItems.ItemOf(cost.ItemKey) == coin);
}
