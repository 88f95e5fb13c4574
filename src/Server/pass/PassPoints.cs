namespace Server;

/// <summary>
/// What quests give for the pass, and what was bought. They count for the season in which they are given.
/// </summary>
sealed class PassPoints
{
    /// <summary>The points of each season, by the number of its span.</summary>
    public Dictionary<string, int> seasons = [];

    public static int In(Account account, long span) => account.Get<PassPoints>().seasons.GetValueOrDefault($"{span}");

    /// <returns>How many there are in this season.</returns>
    public static int Add(Account account, int amount)
    {
        Dictionary<string, int> seasons = account.Get<PassPoints>().seasons;
        string season = $"{Pass.OfPoints(account).Span}";
        int now = (int)Math.Min((long)seasons.GetValueOrDefault(season) + amount, int.MaxValue);
        seasons[season] = now;
        return now;
    }
}
