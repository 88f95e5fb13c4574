/*
 * Presents one exchange as a row: the goods gained, their amount, the price and a button that asks
 * the server for it. Of pairs the costs and gains of a shop page, and one such pair goes to Show,
 * together with the action that the button runs afterwards.
 */
using Engine;
using OutGame.Backend;

/// <summary>Something that the server gives for something else.</summary>
public sealed class PlaygroundOffer : Component
{
    public required Image icon;
    public required Text amount,
        title,
        below;
    public required PayButton exchange;

    /// <summary>
    /// Pairs go by position, and the longer list loses its surplus: 3 costs and 2 rewards give 2
    /// offers. A missing list gives none.
    /// </summary>
    public static IEnumerable<(ShopExchangeShopItemFb Cost, ShopExchangeShopItemFb Gain)> Of(
        ShopExchangeShopPageFb page
    ) => (page.costItems ?? []).Zip(page.rewardItems ?? []);

    public void Show(ShopExchangeShopItemFb cost, ShopExchangeShopItemFb gain, Action paid)
    {
        icon.picture = ExchangeGoods.PictureOf(AccountItems.ItemOf(gain.itemKey));
        amount.Value = gain.amount > 1 ? $"{gain.amount}" : "";
        title.Value = NameOf(gain);
        below.Show("server.exchange", cost.amount, NameOf(cost), cost.remainingPurchaseCount);
        exchange.WhenPressed(
            () => new ShopExecuteExchangeRequestFb { exchangeId = cost.exchangeId, quantity = 1 },
            BackendClients.Shop.ExecuteShopExchangeAsync,
            (_, _) => paid(),
            new(AccountItems.ItemOf(cost.itemKey) ?? 0, cost.amount)
        );
    }

    static string NameOf(ShopExchangeShopItemFb thing) => ExchangeGoods.NameOf(AccountItems.ItemOf(thing.itemKey));
}
