using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>What one has to pay with, and the way to more.</summary>
public sealed class ShopPurse : Component
{
    public required Text starGems,
        crystalStones;
    public required Button addStarGem,
        addCrystalStone;

    UserCurrencyManager? _purse;
    ItemManager? _bag;

    protected override void Created()
    {
        addStarGem.Authored += static () => PopupCanvasManager.Instance.OpenShopWithCurrencyTab();
        addCrystalStone.Authored += static () => GemPurchase.Ask(ItemIDType.CrystalStone);
    }

    protected override void Enabled()
    {
        (_purse, _bag) = (UserCurrencyManager.Instance, ItemManager.Instance);
        if (_purse is { } purse)
            purse.OnStarGemChanged += Show;
        if (_bag is { } bag)
            bag.OnItemCountChanged += Show;
        IAPManager.OnStoreProductsFetched += Show;
        Show();
    }

    protected override void Disabled()
    {
        if (_purse is { } purse)
            purse.OnStarGemChanged -= Show;
        if (_bag is { } bag)
            bag.OnItemCountChanged -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
    }

    void Show(int gems) => Show();

    void Show(ItemIDType item, int count)
    {
        if (item == ItemIDType.CrystalStone)
            Show();
    }

    void Show()
    {
        starGems.Value = AnimatedCurrencyDisplay.FormatNumber(RewardSettlement.GetDisplayStarGem());
        crystalStones.Value = AnimatedCurrencyDisplay.FormatNumber(
            ItemManager.Instance.GetItemCount(ItemIDType.CrystalStone)
        );
        addStarGem.Object.IsOn = IAPManager.SellsStarGems;
    }
}
