/// <summary>Draws equipment.</summary>
public sealed class GachaRollRequest
{
    public int count;
    public string category = "";

    /// <summary>0 for none.</summary>
    public int pickupItemId;
    public string idempotencyKey = "";
    public bool isFree;
    public bool viaAd;
}

public sealed class GachaRollResponse
{
    public bool ok;
    public string error = "";
    public List<GachaResultEntryFb> results = [];

    /// <summary>Below 0 when the answer doesn't say.</summary>
    public int remainingGem = -1;
    /// <summary>
    /// This and the next four counters start at 0, so a missing value can't be told from a true 0,
    /// as remainingGem can with its -1.
    /// </summary>
    public int equipmentPityCount;
    public int equipmentPityTarget;
    public int equipmentPickupEventCount;
    public int equipmentPickupEventTarget;
    public int equipmentPaidRollLifetimeCount;
    /// <summary>
    /// Starts empty rather than null: unlike equipment below, it can't show that the answer has
    /// left it out.
    /// </summary>
    public List<EquipmentDrawPassProgressFb> equipmentDrawPassProgress = [];

    /// <summary>All that the account has; null when the answer doesn't say.</summary>
    public List<EquipmentEntryFb>? equipment;
    public bool idempotent;
}

public sealed class GachaResultEntryFb
{
    public int itemId;
    public int rarity;
    public bool isSRank;
    public string rewardType = "";
    public string rewardKey = "";
    public int amount;
}

/// <summary>
/// One entry of equipmentDrawPassProgress; passId tells which pass the two numbers belong to.
/// </summary>
public sealed class EquipmentDrawPassProgressFb
{
    public string passId = "";
    public int baseline;
    public int drawCount;
}
