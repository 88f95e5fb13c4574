/// <summary>Claims the reward for floors of a challenge chapter.</summary>
public sealed class ChallengeChapterClaimRequest
{
    public string claimId = "";
    public string chapterId = "";
    public int challengeLevel;
    public int reachedFloor1Based;
    public int clearedCheckpointFloor;
    public bool markCleared;
}

/// <summary>
/// Inherits ok, unlocked and progress, so code that reads the answer to a progress request can read
/// this one too.
/// </summary>
public sealed class ChallengeChapterClaimResponse : ChallengeChapterProgressResponse
{
    public string claimId = "";
    public string rewardKind = "";
    /// <summary>
    /// Null until an answer brings a list, so check before going through it.
    /// </summary>
    public List<RoutedRewardEntryDto>? grantedRewards;
    public bool idempotent;
}
