/// <summary>A run begins, and takes what has waited for it.</summary>
public sealed class WalletConsumePendingGrantsRequest
{
    /// <summary>The same for all tries of one run. Empty for games that don't tell.</summary>
    public string idempotencyKey = "";
}
