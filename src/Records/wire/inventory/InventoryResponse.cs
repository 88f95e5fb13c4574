/// <summary>All items of the account.</summary>
public sealed class InventoryResponse
{
    /// <summary>Null when the answer has none.</summary>
    public List<InventoryEntry>? entries;
    public List<TimedChocolateBatch> timedChocolateBatches = [];

    /// <summary>In milliseconds since 1970.</summary>
    public long serverNowMs;
    public string updatedAtUtc = "";
    public bool idempotent;
}
