/// <summary>What a piece of equipment needs to become the next one.</summary>
/// <param name="Materials">How many other pieces it takes; 0 for a piece that can't be merged.</param>
/// <param name="TakesSlot">
/// Whether every plain piece of the same slot and rarity can be used, and not only the same item.
/// </param>
public readonly record struct EquipmentMerge(int Materials, bool TakesSlot)
{
    /// <summary>
    /// Whether the material is of the right kind. The caller makes sure that it may be used up, and that it is another
    /// piece.
    /// </summary>
    public bool Fits(in EquipmentPart main, in EquipmentPart material) =>
        Materials > 0
        && (
            TakesSlot
                ? material.Slot == main.Slot && material.Rarity == main.Rarity && material.Tier == 0
                : material.ItemId == main.ItemId
        );
}

/// <summary>A piece of equipment in a merge.</summary>
/// <param name="Rarity">The rarity of this very piece, which may be above that of its kind.</param>
public readonly record struct EquipmentPart(int ItemId, EquipmentType Slot, ItemRarity Rarity, int Tier);
