/// <summary>How often a package was bought, and whether it can be bought now.</summary>
public sealed class PackagePurchaseAvailabilityState
{
    public string ProductId { get; init; } = "";
    public bool CanPurchase { get; init; }
    /// <summary>As the server has written it; empty for one that never opens again.</summary>
    public string NextEligibleAt { get; init; } = "";
    public int PurchasedCount { get; init; }
    public int LimitCount { get; init; }
    /// <summary>Some are counted anew in each period.</summary>
    public IReadOnlyList<PickupPackageAvailabilityFb> Pickups { get; init; } = [];
}
