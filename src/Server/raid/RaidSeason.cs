using System.Globalization;

namespace Server;

/// <summary>A season of the border: the one that runs now, or one that is over.</summary>
sealed record RaidSeason(RaidRules Rules, RaidConfig Config, int Number, int Year, long EndsAtMs)
{
    const string NumberSign = "_s";

    /// <summary>The name by which the game knows the season.</summary>
    public string EventId => $"borderBlockade_{Year}{NumberSign}{Number}";

    /// <summary>
    /// The name by which rankings know the season, and that of its board. There the best score counts, and of two equal
    /// ones the quicker.
    /// </summary>
    public string ContentId => $"border_blockade_{Year}{NumberSign}{Number}";

    public string Coin => $"{Rules.coin:D}";

    public static RaidSeason? Now(Account account) => At(account, account.NowMs);

    /// <param name="id">Either of its names.</param>
    /// <returns>Null for one that hasn't begun, or never will.</returns>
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

    /// <summary>The season before this one; null for the first.</summary>
    public RaidSeason? Before(Account account) => Earlier(account, 1);

    RaidSeason? Earlier(Account account, int seasons) =>
        At(account, EndsAtMs - seasons * Rules.seasonDays * GameDays.DayMs - 1);

    static RaidSeason? At(Account account, long ms)
    {
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        if (rules.At(ms) is not { } now)
            return null;
        // Later seasons bring their own rules, and until then the last ones stay.
        RaidConfig? config = account
            .Content.All<RaidConfig>()
            .Where(config => config.Number <= now.Number)
            .MaxBy(static config => config.Number);
        return config is null ? null : new(rules, config, now.Number, now.Year, now.EndsAtMs);
    }
}
