using Engine;
using static EquipmentService;

/// <summary>Public members that the game itself doesn't call, though others may.</summary>
public sealed partial class EquipmentManager
{
    public int GetCount(EquipmentItem item) => Inventory.Count(piece => piece.Data.itemID == item.itemID);

    /// <summary>How much the worn pieces add to a stat, without what they add in percent.</summary>
    public float GetEquipmentStatBonus(StatType stat)
    {
        Dictionary<StatType, float> totals = [];
        AccumulateEquippedConstStatsInto(totals);
        return totals.GetValueOrDefault(stat);
    }

    public void LoadAndShowInventory() => _bag.Load();

    public void ResetAllEquipment()
    {
        Keep([]);
        _bag.Load();
    }

    /// <summary>Keeps the pieces as they are here, after a change without the server.</summary>
    public void ForceSaveAndRefresh()
    {
        _bag.TellInventory();
        List<EquipmentSaveData> before = SaveLoadDataManager.Instance.Runtime.inventory.equipment;
        List<EquipmentSaveData> now =
        [
            .. Inventory.Select(static piece => EquipmentEntries.ToSave(piece, isWorn: false)),
            .. EquippedItems.Values.Select(static piece => EquipmentEntries.ToSave(piece, isWorn: true)),
        ];
        // A protection that the server hasn't confirmed isn't saved.
        if (IsProtectionChangePending)
            foreach (EquipmentSaveData piece in now)
                piece.isProtected = before.Exists(kept => kept.instanceId == piece.instanceId && kept.isProtected);
        Keep(now);
    }

    /// <param name="silent">The player isn't told when the server refuses.</param>
    public void AddEquipment(EquipmentItem item, bool silent = false) =>
        _changes.Add(item.itemID, item.baseRarity, enhancementLevel: 0, silent).Watch("adding equipment");

    public void AddEquipment(EquipmentInstance piece, bool silent = false) =>
        _changes.Add(piece.Data.itemID, piece.CurrentRarity, piece.EnhancementLevel, silent).Watch("adding equipment");

    /// <inheritdoc cref="AddEquipment(EquipmentItem, bool)"/>
    public void RemoveEquipment(EquipmentInstance? piece, bool silent = false) =>
        _changes.Remove(piece, silent).Watch("deleting equipment");

    /// <inheritdoc cref="EquipmentBag.MergeCreatedEquipmentIntoCache"/>
    public static List<EquipmentSaveData> MergeCreatedEquipmentIntoCache(
        List<EquipmentSaveData>? known,
        List<EquipmentEntryDto> made,
        Func<int, int, int?> rarityOf,
        out List<string> added
    ) => EquipmentBag.MergeCreatedEquipmentIntoCache(known, made, rarityOf, out added);

    public static float ComputeFinalEquipmentBaseStatLine(EquipmentInstance piece, float value) =>
        piece.FinalValue(value);

    static void Keep(List<EquipmentSaveData> pieces)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Runtime.inventory.equipment = pieces;
        save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }
}
