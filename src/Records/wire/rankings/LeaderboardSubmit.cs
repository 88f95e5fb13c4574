/// <summary>A score for a board.</summary>
public sealed class LeaderboardSubmitRequest
{
    public string category = "";
    public int scorePrimary;
    public int scoreSecondary;
    public string scoreText = "";
    /// <summary>
    /// Name, avatar and frame go along with the score; LeaderboardEntryDto shows the same three for
    /// each rank.
    /// </summary>
    public string displayName = "";
    public string avatarId = "";
    public string frameId = "";
}

public sealed class LeaderboardSubmitResponse
{
    public bool ok;
    /// <summary>
    /// Not the same as ok: a score can be received well and still leave the board as it was.
    /// </summary>
    public bool updated;
    public string reason = "";
    public string boardId = "";
    public string poolType = "";
    public string cohortId = "";
    public int rookieSeasonNumber;
    public int rookieTargetSeasonCount;
    public string viewMode = "";
    public bool readOnly;
    public bool canViewGlobal;
}
