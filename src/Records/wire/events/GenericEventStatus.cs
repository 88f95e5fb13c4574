/// <summary>One event, as it stands for this account. Times are in milliseconds since 1970.</summary>
public sealed class GenericEventStatus
{
    public string eventId = "";
    public string resourceId = "";
    public string currencyItemId = "";
    public string currencyAccountId = "";
    public string exchangePageId = "";
    public string currencyStorage = "";
    public string inventoryItemKey = "";
    public string currencyRewardKey = "";
    public bool active;
    public bool loginEnabled;
    public bool participationEnabled;
    public bool monsterDropEnabled;
    public bool loginClaimable;
    public bool participationClaimable;
    public bool loginClaimed;
    public bool participationClaimed;
    public bool participated;
    public int loginAmount;
    public int participationAmount;
    public int dailyDropCap;
    public int dailyDropCount;
    public long balance;
    public long endsAtUtcMs;
    public int monsterDropAmount;
    public bool monsterDropWeightsEnabled;
    public int monsterDropWeight;
    public int monsterEmptyWeight;
    public bool participationOncePerEvent;
    public bool minigameEnabled;
    public bool minigameRewardsAvailable;
    public int minigameBaseAmount;
    public int minigameBonusMax;
    public int minigameWeeklyCap;
    public int minigameWeekCount;
    public int minigameWeekIndex;
    public int minigameCumulativeCap;
    public int minigameGrantedTotal;
    public int minigameRemaining;
    public long startsAtUtcMs;
    public string minigameCapPeriod = "";
    public int minigameCapAmount;
    public int minigameCapDays;
    public int minigameCap;
    public int minigamePeriodGranted;
    public long minigamePeriodStartUtcMs;
    public long minigameResetsAtUtcMs;

    /// <summary>Whether foes drop things where they fall, instead of having them counted for the whole run.</summary>
    public bool UsesIndividualMonsterDrops => monsterDropAmount >= 1 || monsterDropWeightsEnabled;

    /// <summary>
    /// Whether the limit of the mini-game begins anew every few days, instead of counting for the whole event.
    /// </summary>
    public bool HasRecurringMinigameCap => minigameCapPeriod is not ("" or "legacy_cumulative");

    /// <summary>Leaves nothing to claim, since the event is over or doesn't run any more.</summary>
    public void End() => active = loginClaimable = participationClaimable = false;

    /// <summary>The server's last answer may be older than the end of the event.</summary>
    public bool HasEnded(long nowUtcMs) => endsAtUtcMs > 0 && nowUtcMs >= endsAtUtcMs;

    public int MinigameDisplayCap => HasRecurringMinigameCap ? minigameCap : minigameCumulativeCap;
    public int MinigameDisplayGranted => HasRecurringMinigameCap ? minigamePeriodGranted : minigameGrantedTotal;

    /// <summary>
    /// How likely a foe drops something, and how likely nothing. False when that isn't left to chance.
    /// </summary>
    public bool TryGetMonsterDropWeights(out float dropWeight, out float emptyWeight)
    {
        (dropWeight, emptyWeight) = (Math.Max(0, monsterDropWeight), Math.Max(0, monsterEmptyWeight));
        return monsterDropWeightsEnabled && monsterDropAmount == 0;
    }
}
