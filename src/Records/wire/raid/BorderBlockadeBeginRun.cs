/// <summary>Enters a raid, for a dimension key.</summary>
public sealed class BorderBlockadeBeginRunRequest
{
    public string eventId = "";
    public string difficulty = "";
    /// <summary>
    /// BorderBlockadeSubmitRunRequest and its combat log carry an attemptId as well, which ties the
    /// end of a fight to its beginning.
    /// </summary>
    public string attemptId = "";
    public string idempotencyKey = "";
    public bool practice;
    public string appVersion = "";
    /// <summary>
    /// Nothing here derives it from the party list, so whoever fills the request has to set both.
    /// </summary>
    public int partyCount;

    /// <summary>Hero types, in the party's order.</summary>
    public List<int> party = [];
}

public sealed class BorderBlockadeBeginRunResponse
{
    public bool ok;
    /// <summary>
    /// For a refusal, a code such as those that RaidRefusals lists as said by the server.
    /// </summary>
    public string error = "";
    public string eventId = "";
    public string attemptId = "";
    public string difficulty = "";
    public int dimensionKey;
    public bool idempotent;
    public string rankingContentSeasonId = "";
    public string rankingBoardId = "";
    public string rankingPoolType = "";
    public string rankingCohortId = "";
    public int rookieSeasonNumber;
    public int rookieTargetSeasonCount;
    public int rankingConfigVersion;
}
