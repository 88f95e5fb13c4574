/// <summary>Takes the coins for having taken part in a raid.</summary>
public sealed class BorderBlockadeClaimParticipationBonusRequest
{
    public string eventId = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class BorderBlockadeClaimParticipationBonusResponse
{
    public bool ok;
    public string error = "";
    public string eventId = "";
    public string rewardItemId = "";
    public string currencyAccountId = "";
    /// <summary>
    /// The amount of this bonus alone; rewardBalance is the count of the coins held.
    /// </summary>
    public int grantedAmount;
    public int rewardBalance;
    /// <summary>
    /// False has two meanings, not earned yet or already taken; participationBonusClaimed tells
    /// which.
    /// </summary>
    public bool participationBonusClaimable;
    public bool participationBonusClaimed;
    public bool idempotent;
}
