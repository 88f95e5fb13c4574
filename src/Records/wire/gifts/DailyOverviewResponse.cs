/// <summary>The daily gifts of all seasons that run now.</summary>
public sealed class DailyOverviewResponse
{
    public bool ok;
    public List<DailyStatusEntryFb> seasons = [];
}

public sealed class DailyStatusEntryFb
{
    public string seasonId = "";

    /// <summary>The one shown first has the highest.</summary>
    public int priority;
    public int currentDay;
    public string lastClaimDate = "";
    public List<int> claimedIndices = [];
    public bool canClaimToday;
    public List<DailySeasonRewardDayFb> seasonRewards = [];
    public string endDate = "";
}
