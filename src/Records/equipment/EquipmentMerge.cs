/// <summary>What a piece of equipment needs to become the next one.</summary>
/// <param name="Materials">So many other pieces; 0 when it can't.</param>
/// <param name="TakesSlot">Not only its own kind serves, but each plain piece of its slot and rarity.</param>
public readonly record struct EquipmentMerge(int Materials, bool TakesSlot)
{
    /// <summary>Whether the material serves. That it is free to go, and another one, is up to the caller.</summary>
    public bool Fits(in EquipmentPart main, in EquipmentPart material) =>
        Materials > 0
        && (
            TakesSlot
                ? material.Slot == main.Slot && material.Rarity == main.Rarity && material.Tier == 0
                : material.ItemId == main.ItemId
        );
}

/// <summary>A piece of equipment in a merge.</summary>
/// <param name="Rarity">Its own, which may be above that of its kind.</param>
public readonly record struct EquipmentPart(int ItemId, EquipmentType Slot, ItemRarity Rarity, int Tier);
