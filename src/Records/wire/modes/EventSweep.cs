/// <summary>Takes the reward of a special mode without playing it again.</summary>
public sealed class EventSweepRequest
{
    public string idempotencyKey = "";
    public string mode = "";
    public int level;
    /// <summary>
    /// Starts at 1, so a request that leaves it alone asks for the plain reward and not for 0 times
    /// the reward.
    /// </summary>
    public int rewardMultiplier = 1;
    public string appVersion = "";

    /// <inheritdoc cref="CampaignSweepRequest.clearOrphanedActiveRun"/>
    public bool clearOrphanedActiveRun;
}

public sealed class EventSweepResponse
{
    public bool ok;
    public string error = "";
    public bool idempotent;
    public List<RoutedRewardEntryDto>? grantedRewards;
    public int accelerationTicketBalanceAfter;
    public string mode = "";
    public int level;
    /// <summary>
    /// Starts at 0, unlike the field of that name in the request, so it isn't a usable factor until
    /// the answer sets it.
    /// </summary>
    public int rewardMultiplier;
    public int eventRewardMultiplier = 1;
    public string eventRewardBoostId = "";
    public string entryCostType = "";
    public int entryCostAmount;
    /// <summary>
    /// The three key counts start at 0, so an empty balance looks the same as one that the answer
    /// left out.
    /// </summary>
    public int goldenKey;
    public int dimensionKey;
    public int rootKey;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int dailyEventModeAdEntryCountAfter = -1;
}
