/// <summary>Pays for a special mode and enters it.</summary>
public sealed class RunBeginEventAttemptV2Request
{
    public string attemptId = "";
    public string mode = "";
    public int level;
    public int rewardMultiplier = 1;
    public string appVersion = "";
    public string expectedEntryCostType = "";
    public int expectedEntryCostAmount;

    /// <summary>For today's advertisement in place of the price.</summary>
    public bool entryViaDailyAdSlot;
}

public sealed class RunBeginEventAttemptV2Response
{
    public bool ok;
    public string error = "";
    public string attemptId = "";
    public string mode = "";
    public int level;
    public int rewardMultiplier;
    public int eventRewardMultiplier = 1;
    public string eventRewardBoostId = "";
    public string appVersion = "";
    public bool idempotent;
    public bool entryAuthorized;
    public bool charged;
    public bool entryViaDailyAdSlot;
    public string entryCostType = "";
    public int entryCostAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int dailyEventModeAdEntryCountAfter = -1;
    public string serverKstDate = "";
    public bool entryDailyAdSlotReserved;
    public string refundKeyType = "";
    public int refundAmount;
    public EventAttemptKeyBalancesDto? keyBalances;

    /// <summary>Nothing can change this attempt any more.</summary>
    public bool terminal;
}
