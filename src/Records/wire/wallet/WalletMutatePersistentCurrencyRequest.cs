/// <summary>Finds or uses something that the account collects.</summary>
public sealed class WalletMutatePersistentCurrencyRequest
{
    /// <summary>Named as in <see cref="WalletPersistentStateResponse"/>.</summary>
    public string field = "";
    public int delta;
    public string reason = "";
    public string idempotencyKey = "";
}
