/// <summary>How rare an item, a stone or one of its options is. The names are also parts of asset names.</summary>
public enum ItemRarity
{
    Common = 0,
    Uncommon = 1,
    Rare = 2,
    Unique = 3,
    Legend = 4,
    Mythic = 5,
}
