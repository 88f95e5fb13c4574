namespace Server;

/// <summary>The season that runs now.</summary>
sealed record RaidSeason(RaidRules Rules, RaidConfig Config, int Number, int Year, long EndsAtMs)
{
    /// <summary>The game knows it by the first, rankings by the second.</summary>
    public string EventId => $"borderBlockade_{Year}_s{Number}";
    public string ContentId => $"border_blockade_{Year}_s{Number}";

    public string Coin => $"{Rules.coin:D}";

    /// <summary>On which the players of a season are compared: the best score, and of two equal ones the quicker.</summary>
    public static string BoardOf(string contentId) => contentId;

    public static RaidSeason? Now(Account account)
    {
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        if (rules.At(account.NowMs) is not { } now) return null;
        return account.Content.All<RaidConfig>().Where(config => config.Number <= now.Number).MaxBy(static config => config.Number) is { } config
            ? new(rules, config, now.Number, now.Year, now.EndsAtMs) : null;
    }
}
