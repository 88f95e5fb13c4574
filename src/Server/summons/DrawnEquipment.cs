namespace Server;

/// <summary>Draws equipment at random, by the same tables that the public odds page shows.</summary>
static class DrawnEquipment
{
    static readonly IReadOnlyList<EquipmentType> _slots = Enum.GetValues<EquipmentType>();

    /// <summary>Draws a piece and gives it to the account.</summary>
    /// <param name="slot">The slot of the piece; left out, any slot.</param>
    public static EquipmentKind Draw(Account account, EquipmentChances chances, EquipmentType? slot = null)
    {
        List<((ItemRarity Rarity, bool? IsSRank), double)> all = [];
        foreach ((ItemRarity rarity, double of100) in chances.of100)
            if (rarity != ItemRarity.Unique)
                all.Add(((rarity, null), of100));
            else
                all.AddRange([((rarity, false), of100 - chances.sRank), ((rarity, true), chances.sRank)]);
        (ItemRarity drawn, bool? isSRank) = Dice.Pick(all);
        return Give(account, drawn, isSRank, slot);
    }

    /// <param name="isSRank">Whether the piece is of S rank; null if it doesn't matter.</param>
    public static EquipmentKind Give(Account account, ItemRarity rarity, bool? isSRank, EquipmentType? slot = null)
    {
        EquipmentType where = slot ?? Dice.Any(_slots);
        PlainLine line = Dice.Any([
            .. account
                .Content.All<PlainLine>()
                .Where(line =>
                    line.slot == where && line.firstRarity <= rarity && (isSRank is null || line.IsSRank == isSRank)
                ),
        ]);
        EquipmentKind kind = new(rarity, where, 0, line.line);
        Equipment.Give(account, kind.ItemId);
        return kind;
    }

    public static bool IsSRank(Account account, EquipmentKind kind) =>
        account.Content.All<PlainLine>().Any(line => line.slot == kind.Slot && line.line == kind.Line && line.IsSRank);
}
