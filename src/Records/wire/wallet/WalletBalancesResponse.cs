/// <summary>All five currencies.</summary>
public sealed class WalletBalancesResponse
{
    /// <summary>Null when the answer has none.</summary>
    public List<WalletBalanceEntry>? entries;
    public string updatedAtUtc = "";
}
