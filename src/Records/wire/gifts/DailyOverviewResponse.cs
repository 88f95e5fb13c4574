/// <summary>The daily gifts of all seasons that run now.</summary>
public sealed class DailyOverviewResponse
{
    public bool ok;
    public List<DailyStatusEntryFb> seasons = [];
}

public sealed class DailyStatusEntryFb
{
    public string seasonId = "";

    /// <summary>Seasons with a higher priority are shown first.</summary>
    public int priority;
    public int currentDay;
    public string lastClaimDate = "";
    public List<int> claimedIndices = [];
    public bool canClaimToday;
    public List<DailySeasonRewardDayFb> seasonRewards = [];
    public string endDate = "";
}
