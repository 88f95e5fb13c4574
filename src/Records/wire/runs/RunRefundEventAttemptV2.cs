/// <summary>Asks for a refund of what was paid for a special mode.</summary>
public sealed class RunRefundEventAttemptV2Request
{
    public string attemptId = "";
    public string reason = "";
    public string appVersion = "";
}

public sealed class RunRefundEventAttemptV2Response
{
    public bool ok;
    public string error = "";
    public string attemptId = "";
    public string mode = "";
    public string status = "";
    public bool terminal;
    public bool refundMailCreated;
    public bool refundedToWallet;
    public EventAttemptKeyBalancesDto? keyBalances;
    public string mailId = "";
    public string rewardKeyType = "";
    public int rewardAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int dailyEventModeAdEntryCountAfter = -1;
    public string serverKstDate = "";
    public bool entryDailyAdSlotReleased;
    public bool idempotent;
}
