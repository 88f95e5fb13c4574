namespace Server;

/// <summary>A season of the raid, which the game calls the "border blockade".</summary>
sealed record RaidSeason(RaidRules Rules, RaidConfig Config, int Number, int Year, long EndsAtMs)
{
    /// <summary>The season's id in the game.</summary>
    public string EventId => $"borderBlockade_{Year}_s{Number}";

    /// <summary>
    /// The season's id in rankings, and the name of its board. The best score comes first there, and the faster fight
    /// if two are equal.
    /// </summary>
    public string ContentId => $"border_blockade_{Year}_s{Number}";

    public string Coin => $"{Rules.coin:D}";

    public static RaidSeason? Now(Account account) => At(account, account.NowMs);

    /// <param name="id">Either of the season's two ids.</param>
    /// <returns>Null if there is no such season yet.</returns>
    public static RaidSeason? Find(Account account, string id)
    {
        RaidSeason? season = Now(account);
        while (season is not null && season.EventId != id && season.ContentId != id)
            season = season.Before(account);
        return season;
    }

    /// <summary>The previous season; null for the first.</summary>
    public RaidSeason? Before(Account account) => At(account, EndsAtMs - Rules.seasonDays * GameDays.DayMs - 1);

    static RaidSeason? At(Account account, long ms)
    {
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        if (rules.At(ms) is not { } now)
            return null;
        // Settings stay in use until a later season has its own. Content without any has no raids.
        RaidConfig? config = account
            .Content.All<RaidConfig>()
            .Where(config => config.Number <= now.Number)
            .MaxBy(static config => config.Number);
        return config is null ? null : new(rules, config, now.Number, now.Year, now.EndsAtMs);
    }
}
