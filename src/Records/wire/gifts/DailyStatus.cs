/// <summary>The daily gifts of one season.</summary>
public sealed class DailyStatusRequest
{
    public string seasonId = "";
}

/// <summary>
/// Has the fields of DailyStatusEntryFb without the priority, which orders several seasons, and
/// adds ok. The two share no base class, so a change to one doesn't reach the other.
/// </summary>
public sealed class DailyStatusResponse
{
    public bool ok;
    public string seasonId = "";
    public int currentDay;
    public string lastClaimDate = "";
    public List<int> claimedIndices = [];
    public bool canClaimToday;

    /// <summary>By day.</summary>
    public List<DailySeasonRewardDayFb> seasonRewards = [];
    public string endDate = "";
}
