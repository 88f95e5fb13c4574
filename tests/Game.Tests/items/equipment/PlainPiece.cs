/// <summary>Pieces of equipment that no file has, with one stat of 100.</summary>
static class PlainPiece
{
    /// <summary>
    /// The number is 5 + tier + slot * 10, so a piece with two stars ends in 7. A next piece is
    /// plain, of the same rarity and without a next one, which ends the recursion after one call.
    /// </summary>
    public static EquipmentItem Of(
        ItemRarity rarity,
        int tier = 0,
        bool hasNext = false,
        EquipmentType slot = EquipmentType.Earring
    ) =>
        new()
        {
            itemID = 5 + tier + (int)slot * 10,
            localizedName = new() { ko = "", en = "" },
            itemCategory = ItemCategory.Equipment,
            itemIcon = null,
            equipmentType = slot,
            baseRarity = rarity,
            tier = tier,
            baseStats = [new() { value = 100 }],
            subOptions = [new() { unlockRarity = ItemRarity.Rare }],
            effect = null,
            nextTierItem = hasNext ? Of(rarity) : null,
        };
}
