/// <summary>What a shop in a room sells. The first four lists have one entry for each place in it.</summary>
public sealed class ZerizShopStockSave
{
    public string? objectKey;
    public List<int> itemIds = [];
    public List<int> finalPrices = [];
    public List<bool> discounted = [];
    public List<bool> sold = [];
    public List<BlessSaveData> blessings = [];
    public int rerollCount;
}
