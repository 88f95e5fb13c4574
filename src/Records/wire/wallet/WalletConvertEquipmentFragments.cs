/// <summary>Puts fragments of equipment together.</summary>
public sealed class WalletConvertEquipmentFragmentsRequest
{
    /// <inheritdoc cref="WalletMutatePersistentCurrencyRequest.field"/>
    public string field = "";
    public int consumeCount;
    public string reason = "";
    public string idempotencyKey = "";
}

/// <summary>
/// The base class brings ok, error and the fragment counts, so one answer carries both the grant
/// and what the account has collected.
/// </summary>
public sealed class WalletConvertEquipmentFragmentsResponse : WalletPersistentStateResponse
{
    public string grantedUnknownEquipmentItemId = "";
    public int grantedCount;
    public bool idempotent;
}
