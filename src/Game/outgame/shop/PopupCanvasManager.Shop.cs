using Audio.SFX;
using OutGame.IAP;

/// <summary>The shop of the camp.</summary>
public sealed partial class PopupCanvasManager
{
    const float NoGemsSeconds = 2;

    public void OpenShop() => Popups.Open<ShopUI>();

    /// <summary>For who needs star gems. Where none are sold he reads that he has too few.</summary>
    public void OpenShopWithCurrencyTab()
    {
        if (!IAPManager.SellsStarGems)
        {
            ShowSystemMessage("popup.no_gems", NoGemsSeconds);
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
