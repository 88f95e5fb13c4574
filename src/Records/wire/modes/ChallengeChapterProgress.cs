/// <summary>Asks how far the account came in a challenge chapter.</summary>
public sealed class ChallengeChapterProgressRequest
{
    public string chapterId = "";
}

/// <summary>
/// Not sealed, because ChallengeChapterClaimResponse builds on it: a field added here turns up in
/// the answer to a claim too.
/// </summary>
public class ChallengeChapterProgressResponse
{
    public bool ok;
    public bool unlocked;
    public ChallengeChapterProgressDto? progress;
}

public sealed class ChallengeChapterProgressDto
{
    public int schemaVersion = 1;
    public string chapterId = "";
    /// <summary>
    /// Starts at 1 while highestClearedLevel starts at 0, so a fresh object has level 1 chosen and
    /// nothing cleared.
    /// </summary>
    public int selectedLevel = 1;
    public int highestClearedLevel;
    /// <summary>
    /// Null, not empty, until it is filled; the same holds for checkpointClaims.
    /// </summary>
    public List<ChallengeChapterBestFloorDto>? bestFloors;
    public List<ChallengeChapterCheckpointClaimDto>? checkpointClaims;
}

public sealed class ChallengeChapterBestFloorDto
{
    public int challengeLevel;
    public int bestFloor1Based;
}

public sealed class ChallengeChapterCheckpointClaimDto
{
    public int challengeLevel;
    public int claimedThroughFloor;
}
