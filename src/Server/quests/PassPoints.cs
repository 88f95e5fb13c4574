namespace Server;

/// <summary>What quests give for the pass. They count for the season in which they are given.</summary>
sealed class PassPoints
{
    const int SeasonDays = 28;

    /// <summary>By the number of the season.</summary>
    public Dictionary<string, int> seasons = [];

    /// <returns>How many there are in this season.</returns>
    public static int Add(Account account, int amount)
    {
        Dictionary<string, int> seasons = account.Get<PassPoints>().seasons;
        string season = $"{account.NowMs / (SeasonDays * GameDays.DayMs)}";
        return seasons[season] = (int)Math.Min((long)seasons.GetValueOrDefault(season) + amount, int.MaxValue);
    }
}
