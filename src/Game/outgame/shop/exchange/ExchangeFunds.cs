namespace OutGame.Backend;

/// <summary>
/// What there is to pay with. What exchanges on their way cost is spent already, and what they bring is there.
/// </summary>
public static class ExchangeFunds
{
    public static int Spendable(ItemIDType item) =>
        Math.Max(0, ItemManager.Instance.GetItemCount(item) - ExchangePendingOverlay.GetPendingCostReservation(item));

    /// <param name="page">Some pages have money of their own, which pays only for prices in the page's coin.</param>
    public static int SpendableOn(ExchangeShopPageData? page, ItemIDType item)
    {
        if (page is not { HasServerCurrencyBalance: true } || page.Coin != item)
            return Spendable(item);
        int waiting = ExchangePendingOverlay.GetPendingCostReservationForPage(
            page.PageId,
            page.CurrencyAccountId,
            [.. page.CostItems.Select(static cost => cost.ExchangeId)],
            (int)item
        );
        return Math.Max(0, page.CurrencyBalance - waiting);
    }

    /// <summary>How much there is of the coin that a page is known by.</summary>
    public static int SpendableOn(ExchangeShopPageData page) => page.Coin is { } coin ? SpendableOn(page, coin) : 0;

    /// <summary>Asks the server how much there is.</summary>
    /// <returns>False without an answer.</returns>
    public static Task<bool> Read(ItemIDType item) => RewardRefresh.TryRead(RewardSettlement.DomainOf(item));

    public static int Shown(ItemIDType item) =>
        (int)
            Math.Min(
                int.MaxValue,
                (long)ItemManager.Instance.GetItemCount(item) + ExchangePendingOverlay.GetPendingRewardGrant(item)
            );
}
