/// <summary>What an upgrade costs within a range of levels.</summary>
public sealed class AstraCostRule
{
    public int minTotalLevel = 1;
    public int maxTotalLevel = 500;
    public int fixedBaseCost;
    public int baseCostPerLevel = 150;

    /// <summary>
    /// From here on each level costs <see cref="extraCostPerLevel"/> more than the one before; 0 for never.
    /// </summary>
    public int extraCostStartTotalLevel;
    public int extraCostPerLevel;

    public bool Contains(int totalLevel) => minTotalLevel <= totalLevel && totalLevel <= maxTotalLevel;

    /// <summary>A level outside of the range costs what the nearest one inside does.</summary>
    public int Evaluate(int totalLevel)
    {
        int level = Math.Clamp(totalLevel, minTotalLevel, maxTotalLevel),
            cost = fixedBaseCost + level * baseCostPerLevel;
        bool hasExtra = extraCostPerLevel >= 1 && extraCostStartTotalLevel >= 1 && level >= extraCostStartTotalLevel;
        return hasExtra ? cost + extraCostPerLevel * (level - extraCostStartTotalLevel) : cost;
    }
}
