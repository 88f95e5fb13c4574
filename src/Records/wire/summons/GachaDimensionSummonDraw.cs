/// <summary>Draws from a banner of the dimension summon.</summary>
public sealed class GachaDimensionSummonDrawRequest
{
    public string bannerId = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class GachaDimensionSummonDrawResponse
{
    public bool ok;
    public string error = "";

    /// <summary>How much the account still has of what it pays with; -1 when the answer doesn't say.</summary>
    public long remainingCurrency = -1;
    public string currencyKey = "";
    public string bannerId = "";

    /// <summary>How many prizes are gone now.</summary>
    public int totalDrawn;
    public List<GachaDimensionSummonDrawResultItemFb> items = [];
    public List<GachaDimensionInventoryUpdateFb> inventoryUpdates = [];

    /// <summary>Null when nothing was drawn.</summary>
    public GachaDimensionAuthorityUpdatesFb? authorityUpdates;
    public bool idempotent;
}

public sealed class GachaDimensionSummonDrawResultItemFb
{
    public string itemId = "";
    public int amount;
    public string grade = "";
    public int poolIndex;
}

public sealed class GachaDimensionInventoryUpdateFb
{
    public string itemId = "";
    public int remainingCount;
}

public sealed class GachaDimensionAuthorityUpdatesFb
{
    public int version;
    public List<RoutedRewardEntryDto> counts = [];
    public List<GachaDimensionNewEquipmentFb> newEquipment = [];
}

public sealed class GachaDimensionNewEquipmentFb
{
    public string instanceId = "";
    public int itemId;
    public int currentRarity;
    public int enhancementLevel;
}
