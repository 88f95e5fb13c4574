/// <summary>The dot says that equipment could make the hero stronger at once.</summary>
public sealed class EquipmentDot() : CampDot(CampPinTarget.EquipmentInventory)
{
    static EquipmentManager Equipment => EquipmentManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    protected override bool IsWaiting => EquipmentNews.HasAny();

    protected override void Enabled()
    {
        // Also raised when other pieces are worn.
        Equipment.OnInventoryChanged += Look;
        Equipment.OnEquipmentSlotLevelsChanged += Look;
        Purse.OnGrindstoneChanged += Look;
        Purse.OnPhantasmStoneChanged += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        Equipment.OnInventoryChanged -= Look;
        Equipment.OnEquipmentSlotLevelsChanged -= Look;
        Purse.OnGrindstoneChanged -= Look;
        Purse.OnPhantasmStoneChanged -= Look;
    }
}
