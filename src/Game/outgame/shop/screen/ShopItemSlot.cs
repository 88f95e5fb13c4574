using Engine;
using OutGame.Backend;

/// <summary>Something that is sold for star gems. A tap asks how many.</summary>
public sealed class ShopItemSlot : Component
{
    public required Button button;
    public required Text title,
        price;
    public ItemIDType itemType;

    protected override void Created()
    {
        title.WriteBy(() => ExchangeGoods.NameOf(itemType));
        button.Authored += () => GemPurchase.Ask(itemType);
        price.Show("shop.gem_price", UserCurrencyManager.Rules.shop.First(good => good.item == itemType).gems);
    }
}
