namespace OutGame.IAP;

/// <summary>A package as the server offers it.</summary>
public sealed class PackageEntry
{
    public string Id = "";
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
    public int EfficiencyMultiplier;
    public LimitedPackageMetadataFb? Limited;
    public IReadOnlyList<PickupPackagePeriodFb>? Pickups;
    public bool Enabled = true;
    public IReadOnlyList<PackageReward> Rewards = [];
}

/// <summary>By the server's name for it.</summary>
public sealed class PackageReward
{
    public string Key = "";
    public int Amount;
}
