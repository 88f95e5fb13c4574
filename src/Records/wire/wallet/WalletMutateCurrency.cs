/// <summary>Earns or spends a currency.</summary>
public sealed class WalletMutateCurrencyRequest
{
    public string currency = "";

    /// <summary>A negative amount is spent.</summary>
    public int delta;
    public string reason = "";
    public string idempotencyKey = "";
}

public sealed class WalletMutateCurrencyResponse
{
    public bool ok;
    public long balance;

    /// <summary>All five currencies; null when the answer has none.</summary>
    public List<WalletBalanceEntry>? entries;
    public bool idempotent;
}
