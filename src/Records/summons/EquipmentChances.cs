/// <summary>How often equipment of each rarity comes.</summary>
public sealed class EquipmentChances : IChecked
{
    /// <summary>How many of a hundred draws bring each rarity.</summary>
    public Dictionary<ItemRarity, double> of100 = [];

    /// <summary>
    /// How many of these hundred are unique and of the best lines; the other unique ones are of the first line.
    /// </summary>
    public double sRank;

    public void Check(ContentCheck check)
    {
        double sum = of100.Values.Sum();
        check.That(Math.Abs(sum - 100) < 1e-6, sum, name: nameof(of100));
        check.That(sRank >= 0, sRank);
        check.That(sRank <= of100.GetValueOrDefault(ItemRarity.Unique), sRank);
    }
}
