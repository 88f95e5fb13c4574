namespace Server;

/// <summary>
/// The points of the pass that come from quests or are bought. They count for the season in which they are received.
/// </summary>
sealed class PassPoints
{
    /// <summary>The points of each season, by its <see cref="Pass.Span"/>.</summary>
    public Dictionary<string, int> seasons = [];

    public static int In(Account account, long span) => account.Get<PassPoints>().seasons.GetValueOrDefault($"{span}");

    /// <returns>How many points the player has in this season.</returns>
    public static int Add(Account account, int amount)
    {
        Dictionary<string, int> seasons = account.Get<PassPoints>().seasons;
        string season = $"{Pass.OfPoints(account).Span}";
        int now = (int)Math.Min((long)seasons.GetValueOrDefault(season) + amount, int.MaxValue);
        seasons[season] = now;
        return now;
    }
}
