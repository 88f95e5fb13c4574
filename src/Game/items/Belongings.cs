/// <summary>
/// The account's equipment and stones, and how near the next guaranteed summon is, as the server last told them.
/// </summary>
public sealed class Belongings(SaveLoadDataManager save)
{
    public void SetEquipment(List<EquipmentSaveData>? equipment, bool isSaved)
    {
        save.Runtime.inventory.equipment = [.. equipment ?? []];
        save.Server.equipment = [.. equipment ?? []];
        if (isSaved)
            save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
    }

    public void SetStones(List<StoneSaveData>? stones, bool isSaved)
    {
        save.Runtime.inventory.ownedStones = [.. stones ?? []];
        save.Server.stones = [.. stones ?? []];
        // Not saved at once: each change brings the whole list, and the server sends it again after a restart anyway.
        if (isSaved)
            save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }

    public void SetSureSummon(int count, int target, bool isSaved)
    {
        save.Server.equipmentGachaPityCount = Math.Max(0, count);
        save.Server.equipmentGachaPityTarget = Math.Max(1, target);
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void SetPickupEvent(int count, int target, bool isSaved)
    {
        save.Server.equipmentPickupEventCount = Math.Max(0, count);
        save.Server.equipmentPickupEventTarget = Math.Max(1, target);
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void SetPaidSummons(int count, bool isSaved)
    {
        save.Server.equipmentPaidRollLifetimeCount = Math.Max(0, count);
        if (isSaved)
            save.SaveAccountSoon();
    }
}
