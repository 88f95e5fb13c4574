/// <summary>The raids that run now.</summary>
public sealed class BorderBlockadeGetActiveEventsRequest
{
    public string appVersion = "";
}

public sealed class BorderBlockadeGetActiveEventsResponse
{
    public bool ok;
    public string error = "";
    public long generatedAtUtcMs;
    /// <summary>
    /// Compare endsAtUtcMs of a season with this and not with the device's clock: a difference of
    /// 90000 leaves 90 seconds.
    /// </summary>
    public long serverNowUtcMs;
    /// <summary>
    /// One number for the whole answer; the seasons below don't have their own.
    /// </summary>
    public int dimensionKey;
    public string viewerReleaseChannel = "";
    public int catalogCandidateCount;
    public string currentContentSeasonId = "";
    public string latestCompletedContentSeasonId = "";
    public string rankingResultState = "";
    public string rankingBoardId = "";
    public string rankingPoolType = "";
    public string rankingCohortId = "";
    public int seasonNumber;
    public int rookieSeasonNumber;
    public int rookieTargetSeasonCount;
    public bool rankingAvailable;
    /// <summary>
    /// Starts empty while events starts as null, so a list under the older name can be told from
    /// none.
    /// </summary>
    public List<BorderBlockadeSeasonStatus> seasons = [];

    /// <summary>Older servers call the list so; it is never filled once the game has read it.</summary>
    public List<BorderBlockadeSeasonStatus>? events;
}

public sealed class BorderBlockadeSeasonStatus
{
    public string eventId = "";
    public string displayName = "";
    public string clientConfigId = "";
    public string rewardItemId = "";
    public string currencyAccountId = "";
    public long endsAtUtcMs;
    public int displayPriority;
    /// <summary>
    /// To be read against dailyDropCap: 30 of 100 leaves room for 70 more that day.
    /// </summary>
    public int dailyDropCount;
    public int dailyDropCap;
    public int dailyBonusAmount;
    public bool dailyBonusClaimable;
    public int participationBonusAmount;
    /// <summary>
    /// Two flags, because there are three cases: not to be had yet (both false), ready to take, and
    /// already taken.
    /// </summary>
    public bool participationBonusClaimable;
    public bool participationBonusClaimed;
    public int rewardBalance;
    /// <summary>
    /// A number here, but text in BorderBlockadeSubmitRunResponse under the same name, so one can't
    /// be copied into the other without converting it.
    /// </summary>
    public int highestDifficultyCleared;
    public int nextEnterableDifficulty;
    public bool monsterDropEnabled;
    public string dropScope = "";
}
