/// <summary>A kind of equipment that heroes wear.</summary>
public sealed class EquipmentItem : Item
{
    /// <summary>The rarity of a new piece, and the lowest that it can have.</summary>
    public ItemRarity baseRarity;
    public required EquipmentType equipmentType;

    /// <summary>The step within the rarity.</summary>
    public int tier;
    public bool isSRank;
    public List<EquipmentStat> baseStats = [];
    public List<EquipmentSubOption> subOptions = [];

    /// <summary>The one of <see cref="subOptions"/> that no other piece gives.</summary>
    public required EquipmentSubOption effect;

    /// <summary>The result of merging such pieces.</summary>
    public EquipmentItem? nextTierItem;

    /// <param name="name">Contains the rarity, so that the same piece can be found in another rarity.</param>
    public static EquipmentItem Named(string name, EquipmentItem item)
    {
        item.Name = name;
        return item;
    }
}
