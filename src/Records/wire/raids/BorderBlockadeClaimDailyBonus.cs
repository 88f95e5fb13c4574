/// <summary>Takes the coins that a raid gives each day.</summary>
public sealed class BorderBlockadeClaimDailyBonusRequest
{
    public string eventId = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

/// <summary>
/// Derives from nothing, so a field added here doesn't reach the answer for the participation
/// bonus.
/// </summary>
public sealed class BorderBlockadeClaimDailyBonusResponse
{
    public bool ok;
    public string error = "";
    public string eventId = "";
    public string rewardItemId = "";
    public string currencyAccountId = "";
    public int grantedAmount;
    public int rewardBalance;
    /// <summary>
    /// BorderBlockadeSeasonStatus has the same flag, so a stored status can be brought up to date
    /// from this.
    /// </summary>
    public bool dailyBonusClaimable;
    public bool idempotent;
}
