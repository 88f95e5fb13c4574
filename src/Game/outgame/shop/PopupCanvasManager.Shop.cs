/// <summary>The shop of the camp.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>There is no shop yet that could sell any.</summary>
    public void OpenShopWithCurrencyTab() => ShowSystemMessage("popup.no_gems", 2);

    // There is nothing to show yet.
    public void OpenShop() { }
    public void OpenShopWithMembershipTab() { }
}
