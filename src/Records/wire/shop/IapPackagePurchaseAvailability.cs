/// <summary>What this player may still buy.</summary>
public sealed class IapPackagePurchaseAvailabilityRequest
{
    public string releaseChannel = "";
    public string appVersion = "";
}

public sealed class IapPackagePurchaseAvailabilityResponse
{
    public string ServerTimeUtc = "";
    public List<IapPackagePurchaseAvailabilityEntryFb> Products = [];
}

public sealed class IapPackagePurchaseAvailabilityEntryFb
{
    public string ProductId = "";
    public string LimitType = "";
    public int LimitCount;
    public int PurchasedCount;
    /// <summary>
    /// A time as text, empty when none is given, so check it before parsing.
    /// </summary>
    public string NextEligibleAt = "";
    public bool CanPurchase;
    /// <summary>
    /// Each period has its own count, limit and CanPurchase, apart from those of the product:
    /// having bought in one period says nothing about another.
    /// </summary>
    public List<PickupPackageAvailabilityFb> Pickups = [];
}

public sealed class PickupPackageAvailabilityFb
{
    public string PeriodId = "";
    public int PurchasedCount;
    public int LimitCount;
    public bool CanPurchase;
}
