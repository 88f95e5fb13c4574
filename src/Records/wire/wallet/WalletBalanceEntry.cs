/// <summary>How much the account has of one of the five currencies.</summary>
public sealed class WalletBalanceEntry
{
    public string currency = "";
    public long amount;
}
