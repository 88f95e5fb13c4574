using System.Globalization;

namespace Server;

/// <summary>A season of the border: the one that runs now, or one that is over.</summary>
sealed record RaidSeason(RaidRules Rules, RaidConfig Config, int Number, int Year, long EndsAtMs)
{
    const string NumberSign = "_s";

    /// <summary>The game knows it by the first, rankings by the second.</summary>
    public string EventId => $"borderBlockade_{Year}{NumberSign}{Number}";
    public string ContentId => $"border_blockade_{Year}{NumberSign}{Number}";

    public string Coin => $"{Rules.coin:D}";

    /// <summary>
    /// On which the players of a season are compared: the best score, and of two equal ones the quicker.
    /// </summary>
    public static string BoardOf(string contentId) => contentId;

    public static RaidSeason? Now(Account account) => At(account, account.NowMs);

    /// <param name="id">Either of its names.</param>
    /// <returns>Null for one that hasn't begun, or never will.</returns>
    public static RaidSeason? Find(Account account, string id)
    {
        if (
            Now(account) is not { } now
            || id.LastIndexOf(NumberSign, StringComparison.Ordinal) is not (>= 0 and var sign)
        )
            return null;
        if (
            !int.TryParse(
                id.AsSpan(sign + NumberSign.Length),
                NumberStyles.None,
                CultureInfo.InvariantCulture,
                out int number
            )
            || number < 1
            || number > now.Number
        )
            return null;
        return
            now.Earlier(account, now.Number - number) is { } season && (season.EventId == id || season.ContentId == id)
            ? season
            : null;
    }

    /// <summary>Null for the first.</summary>
    public RaidSeason? Before(Account account) => Earlier(account, 1);

    RaidSeason? Earlier(Account account, int seasons) =>
        At(account, EndsAtMs - seasons * Rules.seasonDays * GameDays.DayMs - 1);

    static RaidSeason? At(Account account, long ms)
    {
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        if (rules.At(ms) is not { } now)
            return null;
        // The later seasons bring their own, and until then the last one stays.
        return
            account
                .Content.All<RaidConfig>()
                .Where(config => config.Number <= now.Number)
                .MaxBy(static config => config.Number)
                is { } config
            ? new(rules, config, now.Number, now.Year, now.EndsAtMs)
            : null;
    }
}
