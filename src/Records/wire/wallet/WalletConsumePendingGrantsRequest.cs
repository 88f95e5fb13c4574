/// <summary>A run begins, and takes what has waited for it.</summary>
public sealed class WalletConsumePendingGrantsRequest
{
    /// <summary>All tries of one run send the same key. Empty for games that don't tell.</summary>
    public string idempotencyKey = "";
}
