/// <summary>Proves that something was paid for in a store, and takes it.</summary>
public sealed class IapVerifyPurchaseRequest
{
    /// <summary>"google" or "apple".</summary>
    public string platform = "";
    /// <summary>
    /// Google Play's proof of a purchase, looked up there together with the package name. The
    /// fields that belong to the other store stay empty.
    /// </summary>
    public string purchaseToken = "";
    public string storeProductId = "";
    public string internalProductId = "";
    public string orderId = "";
    public string packageName = "";
    public string appleEnvironment = "";
    public string rawReceipt = "";
    /// <summary>
    /// Keep it for each retry of the same purchase, so that an answer lost on the way doesn't lead
    /// to a second grant.
    /// </summary>
    public string idempotencyKey = "";
    public string passId = "";
    public string appVersion = "";
}

public sealed class IapVerifyPurchaseResponse
{
    public string status = "";
    public string ledgerId = "";
    public string ownerUid = "";
    public string storeProductId = "";
    public string internalProductId = "";
    public List<string> appliedEntitlements = [];

    /// <summary>No store was asked.</summary>
    public bool verifyStub;
    public bool idempotent;
    public string orderId = "";
    public string latestTransactionId = "";
    /// <summary>
    /// What was bought may come by mail, as balances or as equipment, so an empty list here doesn't
    /// mean that nothing was given.
    /// </summary>
    public List<string> rewardMailIds = [];
    public string rewardDelivery = "";
    public string reason = "";
    public List<VerifyPurchaseBalanceEntry> balances = [];
    public List<IapAppliedEquipmentReward> appliedEquipmentRewards = [];
}

public sealed class VerifyPurchaseBalanceEntry
{
    public string currency = "";
    public long amount;
}

/// <summary>
/// itemId names the kind and instanceId the single piece: two equal swords share the first and
/// differ in the second.
/// </summary>
public sealed class IapAppliedEquipmentReward
{
    public int itemId;
    public string instanceId = "";
    public int currentRarity;
    public int enhancementLevel;
}
