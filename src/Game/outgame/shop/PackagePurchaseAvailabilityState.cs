/// <summary>How often a package was bought, and whether it can be now.</summary>
public sealed class PackagePurchaseAvailabilityState
{
    public string ProductId = "";
    public bool CanPurchase;

    /// <summary>As the server writes it; empty when it needn't begin anew.</summary>
    public string NextEligibleAt = "";
    public int PurchasedCount;
    public int LimitCount;

    /// <summary>Null for one that isn't bound to certain weeks.</summary>
    public IReadOnlyList<PickupPackageAvailabilityFb>? Pickups;
}
