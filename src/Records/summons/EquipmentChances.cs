/// <summary>How often equipment of each rarity comes.</summary>
public sealed class EquipmentChances
{
    /// <summary>Of a hundred draws.</summary>
    public Dictionary<ItemRarity, double> of100 = [];

    /// <summary>
    /// How many of these hundred are unique and of the best lines; the other unique ones are of the first line.
    /// </summary>
    public double sRank;

    public bool IsWhole =>
        Math.Abs(of100.Values.Sum() - 100) < 1e-6 && sRank >= 0 && sRank <= of100.GetValueOrDefault(ItemRarity.Unique);
}
