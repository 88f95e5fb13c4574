using Engine;

/// <summary>All that Hazel sells. Of goods of the same kind the last one counts.</summary>
[Folder("karma/shop")]
public sealed class KarmaShopCatalog : ContentRecord, IChecked
{
    public List<StatShopEntry> statUpgrades = [];
    public List<ConsumableShopEntry> consumables = [];
    public List<BlessUnlockShopEntry> blessUnlocks = [];

    public void Check(ContentCheck check)
    {
        foreach (StatShopEntry sold in statUpgrades) check.That(sold.levelCosts.TrueForAll(cost => cost >= 0), sold.type, "prices of at least 0");
        foreach (ConsumableShopEntry sold in consumables) check.That(sold.levelCosts.TrueForAll(cost => cost >= 0), sold.type, "prices of at least 0");
    }
}

/// <summary>What the shop says of a thing, and what it asks for it.</summary>
public abstract class ShopEntry
{
    public Picture? icon;
    public TextRecord? localizedShopName, localizedShopSubName, localizedShopDescription;

    /// <summary>In karma levels. The first price is that of the first purchase.</summary>
    public List<int> levelCosts = [];

    public int FirstCost => levelCosts.Count == 0 ? 0 : levelCosts[0];
}

/// <summary>Raises a stat for the next run, level by level.</summary>
public sealed class StatShopEntry : ShopEntry
{
    public KarmaShopStatType type;
    public int maxLevel = 50;

    /// <summary>What each level adds. A single value is that of all levels.</summary>
    public List<float> levelValues = [];

    public int MostLevels
    {
        get
        {
            int most = Math.Max(0, maxLevel);
            if (levelCosts.Count >= 1) most = Math.Min(most, levelCosts.Count);
            return levelValues.Count >= 2 ? Math.Min(most, levelValues.Count) : most;
        }
    }

    /// <summary>All levels up to that one together.</summary>
    public float ValueAt(int level) => levelValues.Count == 1 ? levelValues[0] * level : levelValues.Take(level).Sum();

    /// <summary>What the next level adds.</summary>
    public float ValueAfter(int level) => ValueAt(level + 1) - ValueAt(level);
}

/// <summary>Is used up in the next run, or belongs to the account.</summary>
public sealed class ConsumableShopEntry : ShopEntry
{
    public KarmaShopConsumableType type;

    /// <summary>How many there are for each of the prices.</summary>
    public List<int> levelQuantities = [];

    public (int Cost, int Quantity) OfferAfter(int purchases) =>
        (Math.Max(0, At(levelCosts, purchases, 0)), Math.Max(1, At(levelQuantities, purchases, 1)));

    static int At(List<int> list, int index, int without) => list.Count == 0 ? without : list[Math.Clamp(index, 0, list.Count - 1)];
}

/// <summary>Opens a blessing for good: this one, or any of a tier.</summary>
public sealed class BlessUnlockShopEntry : ShopEntry
{
    public int targetBlessId;
    public BlessUnlockTier randomUnlockFromTier;
}
