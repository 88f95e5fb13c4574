/// <summary>The account's equipment and stones, and how near the next sure summon is.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>
    /// The save and the running inventory each get a list of their own, so adding to one leaves the
    /// other and the caller's list as they are. Null empties both.
    /// </summary>
    public void ApplyEquipmentServerCache(List<EquipmentSaveData>? equipment, bool save)
    {
        (Runtime.inventory.equipment, Server.equipment) = ([.. equipment ?? []], [.. equipment ?? []]);
        // Asks for an immediate checkpoint, unlike the summon counts below, which only ask for a
        // save soon.
        if (save) SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
    }

    /// <summary>
    /// Works as for equipment: two separate lists, both emptied by null.
    /// </summary>
    public void ApplyStoneServerCache(List<StoneSaveData>? stones, bool save)
    {
        (Runtime.inventory.ownedStones, Server.stones) = ([.. stones ?? []], [.. stones ?? []]);
        if (save) SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
    }

    /// <summary>
    /// The count is at least 0 and the target at least 1, so -2 and 0 are kept as 0 and 1.
    /// </summary>
    public void ApplyEquipmentGachaPityServerCache(int pityCount, int pityTarget, bool save)
    {
        (Server.equipmentGachaPityCount, Server.equipmentGachaPityTarget) = (Math.Max(0, pityCount), Math.Max(1, pityTarget));
        if (save) SaveSoonIfAllowed();
    }

    public void ApplyEquipmentGachaPickupEventServerCache(int eventCount, int eventTarget, bool save)
    {
        (Server.equipmentPickupEventCount, Server.equipmentPickupEventTarget) = (Math.Max(0, eventCount), Math.Max(1, eventTarget));
        if (save) SaveSoonIfAllowed();
    }

    public void ApplyEquipmentPaidRollLifetimeCountServerCache(int lifetimeCount, bool save)
    {
        Server.equipmentPaidRollLifetimeCount = Math.Max(0, lifetimeCount);
        if (save) SaveSoonIfAllowed();
    }
}
