using Engine;
using OutGame.Backend;

/// <summary>Something that is sold for star gems. A tap asks how many.</summary>
public sealed class ShopItemSlot : Component
{
    public required Button button;
    public required Text title,
        price;
    public ItemIDType itemType;

    /// <summary>The picture of what is sold. A tap there tells what that is.</summary>
    public required Image heap;

    protected override void Created()
    {
        heap.catches = true;
        heap.Object.Add(new Button()).Authored += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(
                DataManager.Instance.ItemDB.GetItemByID((int)itemType),
                heap.Object.Get<Box>()
            );
        title.WriteBy(() => ExchangeGoods.NameOf(itemType));
        button.Authored += () => GemPurchase.Ask(itemType);
        price.Show("shop.gem_price", UserCurrencyManager.Rules.shop.First(good => good.item == itemType).gems);
    }
}
