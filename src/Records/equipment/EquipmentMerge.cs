/// <summary>What a piece of equipment needs to become the next one.</summary>
/// <param name="Materials">0 when it can't.</param>
/// <param name="TakesSlot">Not only its own kind serves, but each plain piece of its slot and rarity.</param>
public readonly record struct EquipmentMerge(int Materials, bool TakesSlot)
{
    public static EquipmentMerge Of(ItemRarity rarity, int tier) =>
        (rarity, tier) switch
        {
            (ItemRarity.Common or ItemRarity.Uncommon or ItemRarity.Rare, _) => new(2, false),
            (ItemRarity.Unique, 0) => new(1, true),
            (ItemRarity.Unique, 1) => new(2, true),
            (ItemRarity.Unique, 2) => new(1, false),
            (ItemRarity.Legend, 0 or 1 or 2) => new(1, true),
            (ItemRarity.Legend, 3) => new(2, false),
            _ => default,
        };

    /// <summary>Whether the material serves. That it is free to go, and another one, is up to the caller.</summary>
    public static bool Fits(in EquipmentPart main, in EquipmentPart material) =>
        Of(main.Rarity, main.Tier) switch
        {
            { Materials: 0 } => false,
            { TakesSlot: true } => material.Slot == main.Slot && material.Rarity == main.Rarity && material.Tier == 0,
            _ => material.ItemId == main.ItemId,
        };
}

/// <summary>A piece of equipment in a merge.</summary>
/// <param name="Rarity">Its own, which may be above that of its kind.</param>
public readonly record struct EquipmentPart(int ItemId, EquipmentType Slot, ItemRarity Rarity, int Tier);
