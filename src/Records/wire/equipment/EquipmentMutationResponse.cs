/// <summary>All equipment after one of it has changed.</summary>
public sealed class EquipmentMutationResponse
{
    public bool ok;
    public string error = "";

    /// <summary>When null, the device keeps what it knows.</summary>
    public List<EquipmentEntryFb>? items;

    /// <inheritdoc cref="items"/>
    public EquipmentSlotLevelsFb? slotLevels;
    public bool idempotent;
    public bool hasPhantasmStoneBalance;

    /// <summary>Counts only with the flag above.</summary>
    public long phantasmStone;
}
