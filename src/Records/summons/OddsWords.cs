/// <summary>The words of the page that shows the odds. Numbers and names take the places of "{0}" and those after it.</summary>
public sealed class OddsWords
{
    public required string title, of100, equipment, freeBox, sRank, sure, choice, freeBoxInfo, freeBoxGift, firstFreeBox, boxes, heroes, heroesInfo, fragments, boards, boardsInfo, price;
    public required Dictionary<ItemRarity, string> rarities;

    /// <summary>As players read them elsewhere.</summary>
    public required Dictionary<ItemIDType, string> items;
}
