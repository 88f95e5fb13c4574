/// <summary>Tickets that were taken or bought. A refusal tells no balances.</summary>
public sealed class SweepTicketEconomyMutationResponse
{
    public bool ok;
    public string error = "";
    public int starGemAmount;
    public int accelerationTicketAmount;

    /// <summary>-1 when the answer doesn't say: 0 would empty the purse.</summary>
    public long newStarGemBalance = -1;

    /// <inheritdoc cref="newStarGemBalance"/>
    public int newAccelerationTicketBalance = -1;
    public bool packageDailyCanClaim;
    public int dailyTicketPurchaseRemaining;

    /// <summary>In milliseconds since 1970.</summary>
    public long nextResetUtcMs;
    public bool idempotent;
}
