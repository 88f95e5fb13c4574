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

    public void ResetAllEquipment() => _bag.Empty();

    public void ForceSaveAndRefresh()
    {
        _bag.TellInventory();
        _bag.Keep();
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
}
