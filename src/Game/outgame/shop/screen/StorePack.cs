using Engine;
using OutGame.IAP;

/// <summary>
/// A pack that is sold for money, hidden where the store doesn't sell it. A tag says that the first purchase gives
/// more.
/// </summary>
public sealed class StorePack : Component
{
    public required Button buy;
    public required Text price;
    public required Box twice;
    public string product = "";

    public void Show()
    {
        IAPManager store = IAPManager.Instance;
        Object.IsOn = store.IsProductAvailableForPurchase(product);
        price.WriteBy(() => store.PriceOrOrder(product));
        twice.Object.IsOn =
            IAPManager.IsShineCrystalFixedTierInternalProductId(product)
            && !SaveLoadDataManager.Instance.IsShineCrystalFirstPurchaseTierAlreadyGranted(product);
    }

    protected override void Created() => buy.Authored += () => IAPManager.Instance.Purchase(product);
}
