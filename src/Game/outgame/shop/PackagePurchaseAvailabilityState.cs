/// <summary>How often a package was bought, and whether it can be now.</summary>
public sealed class PackagePurchaseAvailabilityState
{
    public string ProductId = "";
    public bool CanPurchase;

    /// <summary>When the package can be bought again, as the server writes it. Empty while it can be bought.</summary>
    public string NextEligibleAt = "";
    public int PurchasedCount;
    public int LimitCount;

    /// <summary>Null for a package that isn't bound to certain weeks.</summary>
    public IReadOnlyList<PickupPackageAvailabilityFb>? Pickups;
}
