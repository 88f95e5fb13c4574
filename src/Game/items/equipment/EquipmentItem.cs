/// <summary>Something that a hero wears.</summary>
public partial class EquipmentItem : Item
{
    public required EquipmentType equipmentType;
    public ItemRarity baseRarity;
    public int tier;
    /// <summary>What it becomes when it gets rarer.</summary>
    public EquipmentItem? nextTierItem;
}

/// <summary>Where it is worn. Slots are always walked in this order.</summary>
public enum EquipmentType
{
    Earring = 0,
    Necklace = 1,
    Ring = 2,
    Bracelet = 3,
}
