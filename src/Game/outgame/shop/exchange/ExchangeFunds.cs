using Engine;

namespace OutGame.Backend;

/// <summary>
/// How much the player has for the exchange. An exchange counts from the tap on: even before the server has answered,
/// its price is spent and its goods are owned.
/// </summary>
public static class ExchangeFunds
{
    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();

    public static int Spendable(ItemIDType item) =>
        Math.Max(0, ItemManager.Instance.GetItemCount(item) - Exchanges.CostOf(item));

    /// <param name="page">
    /// Some pages have a currency of their own, which pays only for prices in the page's coin.
    /// </param>
    public static int SpendableOn(ExchangeShopPageData? page, ItemIDType item)
    {
        if (page is not { HasServerCurrencyBalance: true } || page.Coin != item)
            return Spendable(item);
        int waiting = Exchanges.CostOn(
            page.PageId,
            page.CurrencyAccountId,
            [.. page.CostItems.Select(static cost => cost.ExchangeId)],
            item
        );
        return Math.Max(0, page.CurrencyBalance - waiting);
    }

    /// <summary>Whether the player can pay for one of an offer.</summary>
    public static bool CanPay(ExchangeShopPageData page, ExchangeShopItemData cost) =>
        AccountItems.ItemOf(cost.ItemKey) is { } coin && SpendableOn(page, coin) >= cost.Amount;

    /// <summary>How much the player has of the page's own coin.</summary>
    public static int SpendableOn(ExchangeShopPageData page) => page.Coin is { } coin ? SpendableOn(page, coin) : 0;

    /// <summary>Asks the server how much the player has.</summary>
    /// <returns>False without an answer.</returns>
    public static Task<bool> Read(ItemIDType item) => RewardRefresh.TryRead(RewardSettlement.DomainOf(item));

    /// <summary>How much the player sees as owned.</summary>
    public static int Shown(ItemIDType item) =>
        (int)Math.Min(int.MaxValue, (long)ItemManager.Instance.GetItemCount(item) + Exchanges.RewardOf(item));
}
