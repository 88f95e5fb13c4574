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

    public static IEnumerable<(ShopExchangeShopItemFb Cost, ShopExchangeShopItemFb Gain)> Of(
        ShopExchangeShopPageFb page
    ) => (page.costItems ?? []).Zip(page.rewardItems ?? []);

    public void Show(ShopExchangeShopItemFb cost, ShopExchangeShopItemFb gain, Action paid)
    {
        Item? item = Find(gain);
        icon.picture = item?.itemIcon;
        amount.Value = gain.amount > 1 ? $"{gain.amount}" : "";
        title.Value = NameOf(gain);
        below.Show("server.exchange", cost.amount, NameOf(cost), cost.remainingPurchaseCount);
        exchange.WhenPressed(
            () => new ShopExecuteExchangeRequestFb { exchangeId = cost.exchangeId, quantity = 1 },
            BackendClients.Shop.ExecuteShopExchangeAsync,
            _ => paid()
        );
    }

    static string NameOf(ShopExchangeShopItemFb thing) =>
        Find(thing) is { } item ? Game.Of<Texts>().Of(item.localizedName) : thing.itemKey;

    /// <summary>The server writes names in small letters, with lines between their words.</summary>
    static Item? Find(ShopExchangeShopItemFb thing) =>
        (AccountItems.ItemOf(thing.itemKey) ?? AccountItems.ItemOf(thing.itemKey.Replace("_", ""))) is { } id
            ? DataManager.Instance.ItemDB.GetItemByID((int)id)
            : null;
}
