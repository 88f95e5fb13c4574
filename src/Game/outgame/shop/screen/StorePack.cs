using Engine;
using OutGame.IAP;

/// <summary>A pack of the store. It is gone where the store doesn't sell it, and its tag once it was bought.</summary>
public sealed class StorePack : Component
{
    public required Button buy;
    public required Text price;
    public required Box twice;
    public string product = "";

    public void Show()
    {
        IAPManager? store = IAPManager.InstanceOrNone;
        Object.IsOn = store?.IsProductAvailableForPurchase(product) == true;
        price.WriteBy(() => store?.GetLocalizedPrice(product) ?? "-");
        twice.Object.IsOn =
            IAPManager.IsShineCrystalFixedTierInternalProductId(product)
            && SaveLoadDataManager.InstanceOrNone?.IsShineCrystalFirstPurchaseTierAlreadyGranted(product) != true;
    }

    protected override void Created() => buy.Authored += () => IAPManager.InstanceOrNone?.Purchase(product);
}
