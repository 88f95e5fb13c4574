/// <summary>What the four slots give together. Every row whose level all of them have reached counts.</summary>
[Folder("equipment/bonuses")]
public sealed class EquipmentSlotSetBonusConfig : ContentRecord
{
    public List<EquipmentSlotSetBonusRow> rows = [];
}

public sealed class EquipmentSlotSetBonusRow
{
    /// <summary>The level that every slot must have reached.</summary>
    public int minLevelAllSlots;
    public string description = "";
    public List<EquipmentSlotSetBonusEffect> effects = [];
}

public sealed class EquipmentSlotSetBonusEffect
{
    public StatType statType;
    public ModifierType modifierType = ModifierType.Percent;
    public float value;
}
