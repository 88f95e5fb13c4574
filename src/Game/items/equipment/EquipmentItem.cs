/// <summary>Something that a hero wears.</summary>
public sealed class EquipmentItem : Item
{
    /// <summary>A new piece begins with it, and none has less.</summary>
    public ItemRarity baseRarity;
    public required EquipmentType equipmentType;

    /// <summary>The step within its rarity.</summary>
    public int tier;
    public bool isSRank;
    public List<EquipmentStat> baseStats = [];
    public List<EquipmentSubOption> subOptions = [];

    /// <summary>That of them which no other piece gives.</summary>
    public EquipmentSubOption? effect;

    /// <summary>What merging makes of it.</summary>
    public EquipmentItem? nextTierItem;

    /// <param name="name">With the word of its rarity in it, so that the same thing is found in another rarity.</param>
    public static EquipmentItem Named(string name, EquipmentItem item)
    {
        item.Name = name;
        return item;
    }
}
