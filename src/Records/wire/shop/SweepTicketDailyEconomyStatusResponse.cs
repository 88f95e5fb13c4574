/// <summary>What today's sweep tickets cost, and how many are left.</summary>
public sealed class SweepTicketDailyEconomyStatusResponse
{
    public bool ok;
    public bool packageDailyCanClaim;
    public int dailyTicketPurchaseCount;
    public int dailyTicketPurchaseRemaining;
    public int dailyTicketPriceStarGem;

    /// <summary>In milliseconds since 1970.</summary>
    public long nextResetUtcMs;
}
