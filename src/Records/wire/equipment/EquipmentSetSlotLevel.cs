/// <summary>Sets the level of a slot.</summary>
public sealed class EquipmentSetSlotLevelRequest
{
    public string slot = "";
    /// <summary>
    /// The level itself, while EquipmentUpgradeRequest sends a delta.
    /// </summary>
    public int level;
    public string idempotencyKey = "";
}

public sealed class EquipmentSetSlotLevelResponse
{
    public bool ok;
    /// <summary>
    /// Null until filled, so check it before reading a slot.
    /// </summary>
    public EquipmentSlotLevelsFb? slotLevels;
    public bool idempotent;
}
