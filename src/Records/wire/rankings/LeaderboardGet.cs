/// <summary>The best players of a board, and those around this one.</summary>
public sealed class LeaderboardGetRequest
{
    public string category = "";
    public string seasonId = "";
    public string viewMode = "";
    public string contentSeasonId = "";

    /// <summary>How many above and below the player.</summary>
    public int contextRadius;
}

public sealed class LeaderboardGetResponse
{
    public bool ok;
    public string category = "";
    public string seasonId = "";
    public List<LeaderboardEntryDto> entries = [];
    public List<LeaderboardEntryDto> contextEntries = [];

    /// <summary>Whether there are others between the best and those around the player.</summary>
    public bool contextEllipsis;

    /// <summary>Null when the player isn't on the board.</summary>
    public LeaderboardEntryDto? myEntry;
    public int myRank;
    public bool unsupported;
    public string boardId = "";
    public string contentSeasonId = "";
    public string poolType = "";
    public string cohortId = "";
    public int seasonNumber;
    public int rookieSeasonNumber;
    public int rookieTargetSeasonCount;
    public string viewMode = "";
    public string resultState = "";
    public bool readOnly;
    public bool canViewGlobal;
}

public sealed class LeaderboardEntryDto
{
    public int rank;
    public string displayName = "";
    public string avatarId = "";
    public string frameId = "";
    public int scorePrimary;
    public int scoreSecondary;
    public string scoreText = "";
    public bool isMe;
}
