/// <summary>Takes the star gems of the day.</summary>
public sealed class MembershipClaimDailyStarGemRequest
{
    public string idempotencyKey = "";
}

public sealed class MembershipClaimDailyStarGemResponse
{
    public bool ok;
    public string error = "";
    public long starGemAmount;
    public long newStarGemBalance;
    public int accelerationTicketAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int newAccelerationTicketBalance = -1;
    public bool idempotent;
    public string claimResult = "";
}
