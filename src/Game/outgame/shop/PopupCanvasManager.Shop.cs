using Audio.SFX;
using OutGame.IAP;

/// <summary>The shop of the camp.</summary>
public sealed partial class PopupCanvasManager
{
    public void OpenShop() => Popups.Open<ShopUI>();

    /// <summary>
    /// Opens the shop for a player who needs star gems. Where none are sold he reads that he has too few.
    /// </summary>
    public void OpenShopWithCurrencyTab()
    {
        if (!IAPManager.SellsStarGems)
        {
            Price.TellShortage(ItemIDType.StarGem);
            return;
        }
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<ShopUI>().OpenWithCurrencyTab();
    }

    public void OpenShopWithMembershipTab()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<ShopUI>().OpenWithMembershipTab();
    }
}
