/// <summary>Raises a slot for grindstones.</summary>
public sealed class EquipmentUpgradeRequest
{
    public string slot = "";
    public int delta;
    public string idempotencyKey = "";
}

public sealed class EquipmentUpgradeResponse
{
    public bool ok;
    public string error = "";
    public EquipmentSlotLevelsFb? slotLevels;
    /// <summary>
    /// Starts at 0 with no mark for a missing value, so 0 alone doesn't tell an empty balance from
    /// an unfilled field.
    /// </summary>
    public int grindstone;
    public bool idempotent;
}
