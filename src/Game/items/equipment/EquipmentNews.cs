using Engine;

/// <summary>
/// Says whether the hero could be stronger at once, by a better piece, a merge or a higher slot that the player can
/// pay.
/// </summary>
public static class EquipmentNews
{
    public static bool HasAny() =>
        Enum.GetValues<EquipmentType>()
            .Any(slot =>
                HasBetter(EquipmentManager.Instance, slot)
                || HasMerge(EquipmentManager.Instance, slot)
                || HasHigherSlot(EquipmentManager.Instance, slot)
            );

    static bool HasBetter(EquipmentManager equipment, EquipmentType slot) =>
        equipment.Inventory.Any(piece =>
            piece.Data.equipmentType == slot
            && ShownStat.IsBetter(piece, equipment.EquippedItems.GetValueOrDefault(slot)) == true
        );

    static bool HasMerge(EquipmentManager equipment, EquipmentType slot)
    {
        EquipmentMergeManager merging = EquipmentMergeManager.Instance;
        EquipmentInstance? worn = equipment.EquippedItems.GetValueOrDefault(slot);
        int stones = UserCurrencyManager.Instance.PhantasmStone;
        IEnumerable<EquipmentInstance> ofSlot = equipment.Inventory.Where(piece => piece.Data.equipmentType == slot);
        return (worn is null ? ofSlot : ofSlot.Append(worn)).Any(main =>
            merging.TryGetPreviewMergeResult(main, out EquipmentInstance? result)
            && ShownStat.IsBetter(result, worn) == true
            && EquipmentMergeManager.PriceOf(main.Data) <= stones
            && equipment.Inventory.Count(piece => piece != main && merging.CanUseMaterial(main, piece))
                >= merging.GetRequiredMaterialCount(main)
        );
    }

    /// <summary>Raising a slot without a piece would give nothing.</summary>
    static bool HasHigherSlot(EquipmentManager equipment, EquipmentType slot) =>
        equipment.EquippedItems.ContainsKey(slot) && equipment.CanRaiseSlot(slot);
}
