/// <summary>Finds or spends keys.</summary>
public sealed class WalletKeyMutationRequest
{
    /// <summary>"goldenKey", "dimensionKey" or "rootKey".</summary>
    public string keyType = "";
    public int amount;
    public string source = "";
    public string idempotencyKey = "";
}
