/// <summary>What came out of a box or a ticket.</summary>
public sealed class GachaOpenInventoryResultEntryFb
{
    public int itemId;
    public int rarity;
    public string rarityName = "";
    public string rewardType = "";
    public string rewardKey = "";
    public int amount;
}
