/// <summary>Takes the event coins of the day.</summary>
public sealed class EventShellClaimDailyBonusRequest
{
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class EventShellClaimDailyBonusResponse : EventShellStatusResponse
{
    public int grantedAmount;
    public bool idempotent;
}
