/// <summary>What the records of blessings say together.</summary>
public partial class DataManager : IBlessingCatalog
{
    IReadOnlyList<int> IBlessingCatalog.InitialItemIds =>
        [
            .. ItemDB
                .GetItemsByCategory(ItemCategory.Blessing)
                .OfType<Bless>()
                .Where(blessing => blessing.unlockTier <= BlessUnlockTier.Tier1)
                .Select(blessing => blessing.itemID),
        ];

    /// <summary>By their numbers, which never change: the same draw must give the same blessing.</summary>
    static LootTableMapping BlessingPool(IEnumerable<Bless> blessings) =>
        new()
        {
            id = LootTableID.Altar_Blessing_Pool,
            table = new()
            {
                emptyWeight = 0,
                dropList =
                [
                    .. blessings
                        .Where(blessing => blessing.altarWeight > 0)
                        .OrderBy(blessing => blessing.itemID)
                        .Select(blessing => new LootTableEntry { item = blessing, weight = blessing.altarWeight }),
                ],
            },
        };
}
