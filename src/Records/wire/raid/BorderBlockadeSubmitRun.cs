/// <summary>How a raid ended.</summary>
public sealed class BorderBlockadeSubmitRunRequest
{
    public string attemptId = "";

    /// <summary>One of <see cref="RaidEnds"/>.</summary>
    public string result = "";
    public int coinDropTotal;
    public BorderBlockadeScoreSubmission score = new();
    /// <summary>
    /// The log has its own attemptId, which isn't filled from the one above; set both to the same
    /// value.
    /// </summary>
    public BorderBlockadeCombatLog combatLog = new();
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class BorderBlockadeScoreSubmission
{
    /// <summary>
    /// A long, unlike the int scores of LeaderboardSubmitRequest, so it can go beyond 2147483647.
    /// </summary>
    public long finalScore;
    public int clearTimeMilliseconds;
    public long bossMaxHp;
    public long damageDealt;
    public int scoreVersion;
    public int timeLimitMilliseconds;
}

/// <summary>
/// Has neither ok nor error, unlike the answer to beginning a run, so code that handles raid
/// answers alike can't look for them here.
/// </summary>
public sealed class BorderBlockadeSubmitRunResponse
{
    public string eventId = "";
    public string attemptId = "";
    public string difficulty = "";
    public string result = "";
    public int coinDropTotal;
    public string rewardItemId = "";
    public string currencyAccountId = "";
    /// <summary>
    /// What is left of the drops after the day's limit: if 50 coins dropped and there was room for
    /// 30, this is 30 and clampedCoin is 20.
    /// </summary>
    public int awardedCoin;

    /// <summary>What the day's limit has cut off.</summary>
    public int clampedCoin;
    public int rewardBalance;
    public int dailyDropCount;
    public int dailyDropCap;
    /// <summary>
    /// Text, while BorderBlockadeSeasonStatus keeps a number under this name.
    /// </summary>
    public string highestDifficultyCleared = "";
    public bool leaderboardUpdated;
    /// <summary>
    /// Separate from leaderboardUpdated, so read the flag that you mean and don't take one for the
    /// other.
    /// </summary>
    public bool leaderboardNewBest;
    public long leaderboardBestScore;
    public bool participationBonusClaimable;
    public bool idempotent;
    public string rankingContentSeasonId = "";
    public string rankingBoardId = "";
    public int rankingConfigVersion;
}
