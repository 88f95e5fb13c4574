using Engine;
using OutGame.Backend;

/// <summary>An offer: what it brings, what it costs, and how often it can still be had.</summary>
public sealed class ExchangeSlot : Component
{
    const float SoldOutAlpha = 0.5f;

    public required Text title,
        priceText,
        remainText;
    public required Image thing,
        priceTag;
    public required Box soldOut;

    /// <summary>The part that pales when nothing is left.</summary>
    public required Group goods;
    public required Picture payable,
        dear;
    public required TextStyle payableStyle,
        dearStyle;

    Action<ExchangeSlot>? _tapped;

    /// <summary>The id of the offer that is shown, which stays the same when a refresh brings other objects.</summary>
    public string ExchangeId { get; private set; } = "";
    public ItemIDType? Reward { get; private set; }

    public void Show(
        ExchangeShopPageData page,
        ExchangeShopItemData cost,
        ExchangeShopItemData reward,
        Action<ExchangeSlot> tapped
    )
    {
        ExchangeId = cost.ExchangeId;
        Reward = AccountItems.ItemOf(reward.ItemKey);
        _tapped = tapped;
        Object.Name = cost.ExchangeId;
        ItemIDType? coin = AccountItems.ItemOf(cost.ItemKey);
        bool isPayable = ExchangeFunds.CanPay(page, cost);
        title.WriteBy(() => ExchangeGoods.NameOf(Reward, reward.Amount));
        thing.picture = ExchangeGoods.PictureOf(Reward);
        priceText.Value = ExchangeGoods.Sum(coin, cost.Amount);
        priceText.style = isPayable ? payableStyle : dearStyle;
        priceTag.picture = isPayable ? payable : dear;
        if (cost.Left is { } left)
            remainText.Show("UI_RemainingQuantity", left);
        bool isThere = !cost.IsSoldOut;
        priceTag.Object.IsOn = isThere;
        remainText.Object.IsOn = isThere && cost.Left is not null;
        soldOut.Object.IsOn = !isThere;
        goods.alpha = isThere ? 1 : SoldOutAlpha;
        Object.Need<Button>().isPressable = isThere;
    }

    protected override void Created() => Object.Need<Button>().Authored += () => _tapped?.Invoke(this);
}
