/// <summary>Enters a mode for an advertisement in place of its key.</summary>
public sealed class WalletEventModeAdEntryRequest
{
    /// <inheritdoc cref="WalletKeyMutationRequest.keyType"/>
    public string keyType = "";
    public string idempotencyKey = "";
}
