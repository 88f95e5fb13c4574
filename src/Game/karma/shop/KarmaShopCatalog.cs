/// <summary>All that Hazel sells.</summary>
[Folder("karma/shop")]
public sealed class KarmaShopCatalog : ContentRecord, IChecked
{
    public List<StatShopEntry> statUpgrades = [];
    public List<ConsumableShopEntry> consumables = [];
    public List<BlessUnlockShopEntry> blessUnlocks = [];

    /// <summary>Older records are brought into shape before anybody uses them.</summary>
    public void Check(ContentCheck check)
    {
        statUpgrades.ForEach(static sold => sold.EnsureLegacyData());
        consumables.ForEach(static sold => sold.EnsureLegacyData());
        foreach (StatShopEntry sold in statUpgrades)
            check.That(sold.levelCosts.TrueForAll(cost => cost >= 0), sold.type, "prices of at least 0");
        foreach (ConsumableShopEntry sold in consumables)
            check.That(sold.levelCosts.TrueForAll(cost => cost >= 0), sold.type, "prices of at least 0");
        foreach (BlessUnlockShopEntry sold in blessUnlocks)
            check.That(
                sold.levelCosts.TrueForAll(cost => cost >= 0),
                sold.randomUnlockFromTier,
                "prices of at least 0"
            );
    }
}
