/// <summary>What can be bought for money.</summary>
public sealed class IapPackageCatalogRequest
{
    public string releaseChannel = "";
    public string appVersion = "";
    public string platform = "";
}

public sealed class IapPackageCatalogResponse
{
    public List<PackageEntry> Packages = [];
}

/// <summary>
/// A package as the server offers it. The game keeps it in the same form, after correcting its oddities.
/// </summary>
public sealed class PackageEntry
{
    public string Id = "";
    public string InternalProductId = "";
    public string StoreProductId = "";
    public string GooglePlayProductId = "";
    public string AppStoreProductId = "";

    /// <summary>A key of the game's texts, or words of the server's own.</summary>
    public string Name = "";
    public string Category = "";
    public int DisplayOrder;
    public string ProductType = "Consumable";
    public string LimitType = "";
    public int LimitCount;

    /// <summary>
    /// How much more it gives than its price is worth. The server writes this name, as that of <see cref="Limited"/>,
    /// with a large or a small first letter.
    /// </summary>
    public int EfficiencyMultiplier;
    public int efficiencyMultiplier;

    /// <summary>Null for an offer that isn't limited.</summary>
    public LimitedPackageMetadataFb? Limited;
    public LimitedPackageMetadataFb? limited;
    public List<PickupPackagePeriodFb> Pickups = [];
    public bool archived;
    public bool active = true;
    public bool visible = true;
    public bool enabled = true;
    public List<PackageReward> Rewards = [];
}

/// <summary>An item by the server's name for it.</summary>
public sealed class PackageReward
{
    public string Type = "";
    public int Amount;
}

public sealed class LimitedPackageMetadataFb
{
    public bool unlimitedTime;
    public int purchaseWindowHoursAfterFirstSeen;
    public long firstSeenAt;
    public long expiresAt;
    public LimitedPackageVisibilityConditionsFb visibilityConditions = new();
}

public sealed class LimitedPackageVisibilityConditionsFb
{
    /// <summary>How the conditions are joined.</summary>
    public string mode = "";
    public List<LimitedPackageConditionFb> conditions = [];
}

public sealed class LimitedPackageConditionFb
{
    public string type = "";
    public int value;
}

public sealed class PickupPackagePeriodFb
{
    public string periodId = "";
    public long startUtc;
    public long endUtc;
    public string titleLocalizationKey = "";
}
