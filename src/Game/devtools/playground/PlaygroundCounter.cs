using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>Zeriz's shop, for somebody who has cleared ten stages.</summary>
public sealed class PlaygroundCounter : Component
{
    const int Cleared = 9;

    public required Button shop;

    protected override void Created() => shop.Clicked += static () => PopupCanvasManager.Instance.OpenShop();

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.InitializeFromLocal();
        yield return Wait.Until(static () => AuthRuntimeContext.Uid.Length > 0);
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return ShopManager.Instance.Initialize();
        save.Server.highestNormalStageCleared = Cleared;
        OutGame.IAP.IAPManager.Instance.TryOpenStoreAsync().Watch("opening the store");
        shop.Press();
    }
}
