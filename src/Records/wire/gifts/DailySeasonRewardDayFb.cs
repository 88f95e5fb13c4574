/// <summary>What one day of a season gives.</summary>
public sealed class DailySeasonRewardDayFb
{
    public List<DailySeasonRewardItemFb> rewards = [];
}

public sealed class DailySeasonRewardItemFb
{
    public string type = "";
    public int amount;
}
