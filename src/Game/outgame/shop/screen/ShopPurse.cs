/*
 * Shows both balances while enabled and redraws them when either item changes or store products
 * arrive; its buttons lead to the currency tab and to a purchase of crystal stones.
 */
using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>The player's star gems and crystal stones, with buttons that lead to more.</summary>
public sealed class ShopPurse : Component
{
    public required Text starGems,
        crystalStones;
    public required Button addStarGem,
        addCrystalStone;

    protected override void Created()
    {
        addStarGem.Authored += static () => PopupCanvasManager.Instance.OpenShopWithCurrencyTab();
        addCrystalStone.Authored += static () => GemPurchase.Ask(ItemIDType.CrystalStone);
    }

    /// <summary>
    /// Draws once by itself, since changes that came while it was disabled were not heard.
    /// </summary>
    protected override void Enabled()
    {
        ItemManager.Instance.OnItemCountChanged += Show;
        IAPManager.OnStoreProductsFetched += Show;
        Show();
    }

    /// <summary>
    /// Must mirror Enabled, or each reopening would add another handler.
    /// </summary>
    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
    }

    void Show(ItemIDType item, int count)
    {
        if (item is ItemIDType.StarGem or ItemIDType.CrystalStone)
            Show();
    }

    void Show()
    {
        // GemPurchase compares prices with this same figure, so both agree on what the player has.
        starGems.Value = AnimatedCurrencyDisplay.FormatNumber(RewardSettlement.GetDisplayStarGem());
        crystalStones.Value = AnimatedCurrencyDisplay.FormatNumber(
            ItemManager.Instance.GetItemCount(ItemIDType.CrystalStone)
        );
        addStarGem.Object.IsOn = IAPManager.SellsStarGems;
    }
}
