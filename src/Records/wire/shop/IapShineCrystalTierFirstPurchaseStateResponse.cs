/// <summary>Which gem packs the account has bought before, and so no longer gets the bonus for.</summary>
public sealed class IapShineCrystalTierFirstPurchaseStateResponse
{
    public bool HasPurchasedShineCrystal20;
    public bool HasPurchasedShineCrystal120;
    public bool HasPurchasedShineCrystal600;
    public bool HasPurchasedShineCrystal1200;
    public bool HasPurchasedShineCrystal2000;
    public bool HasPurchasedShineCrystal5000;
}
