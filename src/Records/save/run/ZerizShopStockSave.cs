/// <summary>What a shop in a room sells. Each list has one entry for each place in it.</summary>
public sealed class ZerizShopStockSave
{
    public string? objectKey;
    public List<int> itemIds = [];
    public List<int> finalPrices = [];
    public List<bool> discounted = [];
    public List<bool> sold = [];

    /// <summary>
    /// Null where no blessing is for sale. A sold one stays here until the hero has decided what becomes of it.
    /// </summary>
    public List<BlessSaveData?> blessings = [];
    public int rerollCount;
}
