/// <summary>How often a package was bought, and whether it can be now.</summary>
public sealed class PackagePurchaseAvailabilityState
{
    /// <summary>Nothing reads it, since a package is looked up by this name.</summary>
    public string ProductId = "";
    public bool CanPurchase;

    /// <summary>
    /// When the package can be bought again, as the server writes it. Nothing reads it: a card counts down to the next
    /// round of all packages of its kind.
    /// </summary>
    public string NextEligibleAt = "";
    public int PurchasedCount;
    public int LimitCount;

    /// <summary>Null for a package that isn't bound to certain weeks.</summary>
    public IReadOnlyList<PickupPackageAvailabilityFb>? Pickups;
}
