/// <summary>All that Hazel sells.</summary>
[Folder("karma/shop")]
public sealed class KarmaShopCatalog : ContentRecord
{
    /// <summary>
    /// The first visit's gift is the Hp entry, or without one the first.
    /// </summary>
    public List<StatShopEntry> statUpgrades = [];
    public List<ConsumableShopEntry> consumables = [];
    public List<BlessUnlockShopEntry> blessUnlocks = [];
}
