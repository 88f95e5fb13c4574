/// <summary>All equipment of the account.</summary>
public sealed class EquipmentStateResponse
{
    public List<EquipmentEntryFb>? items;
    public EquipmentSlotLevelsFb? slotLevels;
    public string updatedAtUtc = "";
}
