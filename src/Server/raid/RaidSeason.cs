using System.Globalization;

namespace Server;

/// <summary>A season of the raid, which the game calls the "border blockade".</summary>
sealed record RaidSeason(RaidRules Rules, RaidConfig Config, int Number, int Year, long EndsAtMs)
{
    const string NumberSign = "_s";

    /// <summary>The season's id in the game.</summary>
    public string EventId => $"borderBlockade_{Year}{NumberSign}{Number}";

    /// <summary>
    /// The season's id in rankings, and the name of its board. The best score comes first there, and the faster fight
    /// if two are equal.
    /// </summary>
    public string ContentId => $"border_blockade_{Year}{NumberSign}{Number}";

    public string Coin => $"{Rules.coin:D}";

    public static RaidSeason? Now(Account account) => At(account, account.NowMs);

    /// <param name="id">Either of the season's two ids.</param>
    /// <returns>Null if there is no such season yet.</returns>
    public static RaidSeason? Find(Account account, string id)
    {
        string said = id.Split(NumberSign)[^1];
        if (
            Now(account) is not { } now
            || !int.TryParse(said, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
            || number < 1
            || number > now.Number
        )
            return null;
        RaidSeason? season = now.Earlier(account, now.Number - number);
        return season?.EventId == id || season?.ContentId == id ? season : null;
    }

    /// <summary>The previous season; null for the first.</summary>
    public RaidSeason? Before(Account account) => Earlier(account, 1);

    RaidSeason? Earlier(Account account, int seasons) =>
        At(account, EndsAtMs - seasons * Rules.seasonDays * GameDays.DayMs - 1);

    static RaidSeason? At(Account account, long ms)
    {
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        if (rules.At(ms) is not { } now)
            return null;
        // Settings stay in use until a later season has its own.
        RaidConfig? config = account
            .Content.All<RaidConfig>()
            .Where(config => config.Number <= now.Number)
            .MaxBy(static config => config.Number);
        return config is null ? null : new(rules, config, now.Number, now.Year, now.EndsAtMs);
    }
}
