/*
 * Prepares an account, its currency and the shop one after the other, and only then opens the shop
 * by pressing its own button.
 */
using System.Collections;
using Engine;

/// <summary>Zeriz's shop, for somebody who has cleared ten stages.</summary>
public sealed class PlaygroundCounter : Component
{
    const int Cleared = 9;

    public required Button shop;

    protected override void Created() => shop.Clicked += static () => PopupCanvasManager.Instance.OpenShop();

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return ShopManager.Instance.Initialize();
        SaveLoadDataManager.Instance.Server.highestNormalStageCleared = Cleared;
        // Not yielded on, so the shop opens without waiting for the store.
        OutGame.IAP.IAPManager.Instance.TryOpenStoreAsync().Watch("opening the store");
        shop.Press();
    }
}
