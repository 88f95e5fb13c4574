/// <summary>What must be remembered of a visited room. Lists of one group belong together, index by index.</summary>
public sealed class RoomMinimalSave
{
    public int floorIndex;
    public RoomType type;
    public string? prefabName;
    public int prefabRoomNumber;
    public int prefabStageCode;
    public int stageNumber;
    public int stageSeed;

    /// <summary>Whether the room has an altar was decided; <see cref="altarSpawned"/> says how.</summary>
    public bool altarSpawnCommitted;
    public bool altarSpawned;
    public List<string> consumedObjectKeys = [];
    public List<string> pendingRewardObjectKeys = [];

    public List<string> chestBlessCommitObjectKeys = [];
    public List<int> chestBlessCommitItemIds = [];

    public List<string> altarBlessCommitObjectKeys = [];
    public List<int> altarBlessCommitItemIds = [];

    public List<AltarBlessOfferSave> altarBlessOffers = [];

    public List<int> curseCleanseBlessItemIds = [];
    public List<int> curseCleanseSlotIndices = [];
    public List<int> curseCleanseBoardDims = [];

    public List<ZerizShopStockSave> zerizShops = [];

    /// <summary>The foes of a cleared room don't come back.</summary>
    public bool isCleared;

    /// <summary>What had dropped there and wasn't taken.</summary>
    public List<LyingItemSave> lyingItems = [];
}
