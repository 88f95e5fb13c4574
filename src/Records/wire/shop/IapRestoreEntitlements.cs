/// <summary>Asks for all that the player has ever paid for.</summary>
public sealed class IapRestoreEntitlementsRequest
{
    public string idempotencyKey = "";
}

public sealed class IapRestoreEntitlementsResponse
{
    public string uid = "";
    public List<IapEntitlementInfo> entitlements = [];
    public List<IapLedgerSummaryInfo> ledgerSummary = [];
}

public sealed class IapEntitlementInfo
{
    public string entitlementId = "";
    public string status = "";
    /// <summary>
    /// Check this before expiresAtEpochMs, which is 0 when the answer leaves it out and would
    /// otherwise look long past.
    /// </summary>
    public bool isPermanent;
    public long grantedAtEpochMs;
    public long expiresAtEpochMs;
    /// <summary>
    /// Matches the ledgerId of a summary entry, which leads from what is owned to the purchase that
    /// gave it.
    /// </summary>
    public string sourceLedgerId = "";
}

public sealed class IapLedgerSummaryInfo
{
    public string ledgerId = "";
    public string storeProductId = "";
    public string internalProductId = "";
    public string status = "";
    public long grantedAtEpochMs;
}
