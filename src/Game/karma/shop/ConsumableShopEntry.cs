/// <summary>Goods that are used up in the next run, or that the account keeps.</summary>
public sealed class ConsumableShopEntry : ShopEntry, ICompleted
{
    public KarmaShopConsumableType type;

    /// <summary>How many pieces the player gets for each of the prices.</summary>
    public List<int> levelQuantities = [];

    /// <summary>The type as older records write it.</summary>
    public string legacyId = "";

    public void Complete() => EnsureLegacyData();

    public void EnsureLegacyData()
    {
        if (type == KarmaShopConsumableType.None)
            type = ParseEnumOrDefault<KarmaShopConsumableType>(legacyId);
    }

    /// <summary>
    /// What the next purchase costs and gives. Behind the end of the lists their last entries go on counting.
    /// </summary>
    public (int Cost, int Quantity) OfferAfter(int purchases) =>
        (At(levelCosts, purchases, 0), Math.Max(1, At(levelQuantities, purchases, 1)));

    static int At(List<int> list, int index, int without) =>
        list.Count == 0 ? without : list[Math.Min(index, list.Count - 1)];
}
