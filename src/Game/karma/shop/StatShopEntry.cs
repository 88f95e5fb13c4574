/// <summary>Raises a stat for the next run, level by level.</summary>
public sealed class StatShopEntry : ShopEntry, ICompleted
{
    public KarmaShopStatType type;
    public int maxLevel = 50;

    /// <summary>What each level adds. A single value counts for every level.</summary>
    public List<float> levelValues = [];

    // Older records write type, prices and values in these fields.
    public string legacyId = "";
    public int legacyBaseCost,
        legacyLinearStep;
    public float legacyPerLevelFlat,
        legacyPerLevelPercent;
    public List<float> legacyLevelFlatValues = [],
        legacyLevelPercentValues = [];

    // Nothing reads these two, which also name the stat: the type says which one is raised.
    public string legacyStatId = "";
    public StatType legacyStatType;

    public int MostLevels
    {
        get
        {
            int most = Math.Max(0, maxLevel);
            if (levelCosts.Count >= 1)
                most = Math.Min(most, levelCosts.Count);
            return levelValues.Count >= 2 ? Math.Min(most, levelValues.Count) : most;
        }
    }

    /// <summary>What all levels up to that one add together.</summary>
    public float ValueAt(int level) => levelValues.Count == 1 ? levelValues[0] * level : levelValues.Take(level).Sum();

    /// <summary>What the next level adds.</summary>
    public float ValueAfter(int level) => ValueAt(level + 1) - ValueAt(level);

    /// <summary>A value in percent, whether the record holds fractions or whole points.</summary>
    public int PercentOf(float value) =>
        (int)MathF.Round(levelValues.TrueForAll(static one => MathF.Abs(one) <= 1) ? value * 100 : value);

    public void Complete() => EnsureLegacyData();

    public void EnsureLegacyData()
    {
        if (type == KarmaShopStatType.None)
            type = ParseEnumOrDefault<KarmaShopStatType>(legacyId);
        if (levelCosts.Count == 0 && legacyBaseCost > 0)
            for (int level = 0; level < maxLevel; level++)
                levelCosts.Add(Math.Max(0, legacyBaseCost + level * legacyLinearStep));
        if (levelValues.Count > 0)
            return;
        float all = legacyPerLevelFlat != 0 ? legacyPerLevelFlat : legacyPerLevelPercent;
        levelValues.AddRange(
            legacyLevelFlatValues.Count > 0 ? legacyLevelFlatValues
            : legacyLevelPercentValues.Count > 0 ? legacyLevelPercentValues
            : all != 0 ? Enumerable.Repeat(all, Math.Max(0, maxLevel))
            : []
        );
    }
}
