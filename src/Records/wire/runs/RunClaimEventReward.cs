/// <summary>Claims the reward of a special mode.</summary>
public sealed class RunClaimEventRewardRequest
{
    public string attemptId = "";
    public bool markCleared;
    /// <summary>
    /// Stays 0 unless it is set, which is no floor where floors are counted from 1.
    /// </summary>
    public int clearedCheckpointFloor;
}

/// <summary>Progress is -1 where the answer doesn't say it.</summary>
public sealed class RunClaimEventRewardResponse
{
    public bool ok;
    public string error = "";
    public string attemptId = "";
    public string mode = "";
    public int level;
    public string rewardKind = "";
    /// <summary>
    /// Null when the answer has no list, which differs from an empty one; check before going
    /// through it.
    /// </summary>
    public List<RoutedRewardEntryDto>? grantedRewards;
    public int progressHighestClassicAfter = -1;
    public int progressClassicChallengeLevelAfter = -1;
    public int progressHighestGoldenGhoulAfter = -1;
    public int progressGoldenGhoulRewardLevelAfter = -1;
    public int progressStardustLevelAfter = -1;
    public int progressHighestStardustAfter = -1;
    public int progressChallengeBestFloorAfter = -1;
    public int progressClassicCheckpointClaimedThroughAfter = -1;
    public bool entryDailyAdSlotConsumed;
    public int dailyEventModeAdEntryCountAfter = -1;
    /// <summary>
    /// 1 is neutral: an answer without a boost leaves an amount as it is when multiplied, where 0
    /// would wipe it out.
    /// </summary>
    public int eventRewardMultiplier = 1;
    public string eventRewardBoostId = "";
    public bool idempotent;
}
