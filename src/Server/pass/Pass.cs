using System.Globalization;

namespace Server;

/// <summary>
/// A pass and one account's progress in it. Most passes count something that is stored elsewhere, such as cleared
/// stages; only one has points of its own. Each level has a free reward on the left and a premium one on the right.
/// </summary>
/// <param name="Id">The id of the pass. Each season of a pass has its own.</param>
/// <param name="Span">
/// The number of the season, if seasons had followed each other since 1970; 0 for a pass without seasons.
/// </param>
sealed record Pass(Account Account, PassRules Rules, string Id, long Span)
{
    const int DigitsOfSeason = 2;

    public long BeginsAtMs => Span * Rules.seasonDays * GameDays.DayMs;
    public long EndsAtMs => BeginsAtMs + Rules.seasonDays * GameDays.DayMs;

    public bool IsOver => Rules.seasonDays > 0 && Account.NowMs >= EndsAtMs;

    /// <summary>How much the account has of whatever the pass counts.</summary>
    public int Count =>
        Rules.mode switch
        {
            PassMode.StageClear => Campaign.HighestNormal(Account) + 1,
            PassMode.CampaignStageClear => Campaign.HighestNormal(Account, Rules.chapter) + 1,
            PassMode.EquipmentDrawCount => Account.Get<EquipmentSummons>().paidDraws,
            PassMode.HiddenMineFloor => Account.Get<Mine>().floors,
            PassMode.AstraLevel => Account.Get<AstraUpgrades>().InAll,
            PassMode.Xp => PassPoints.In(Account, Span),
            _ => throw new InvalidOperationException($"Nobody has said what the pass {Id} counts."),
        };

    /// <summary>The highest level reached; 0 for none yet.</summary>
    public int Reached => Math.Clamp((Count - Rules.start) / Rules.needed, 0, Rules.levels);

    public PassClaim Claim => PassClaims.Of(Account, Id);

    /// <summary>
    /// Whether the player may take the premium rewards: the pass was bought, or nothing is sold on this server and the
    /// player has reached enough levels.
    /// </summary>
    public bool HasRight(int reached) =>
        PremiumPasses.Has(Account, Id)
        || (Account.Store == StoreMode.Closed && reached >= PassRules.LevelsToSpecial(Rules.levels));

    public static Pass OfPoints(Account account) =>
        Now(account, account.Content.All<PassRules>().First(static rules => rules.mode == PassMode.Xp));

    /// <summary>The passes that are shown to the player. Some appear only when an earlier one is completed.</summary>
    public static IEnumerable<Pass> All(Account account) =>
        account
            .Content.All<PassRules>()
            .OrderBy(static rules => rules.displayOrder)
            .Select(rules => Now(account, rules))
            .Where(pass =>
                account.Content.Find<PassRules>(pass.Rules.after) is not { } before
                || Now(account, before).Claim.left >= before.levels
            );

    /// <summary>
    /// The pass with this id, even if its season is over: the claim may come from a device that was offline.
    /// </summary>
    public static Pass? Find(Account account, string id)
    {
        foreach (PassRules rules in account.Content.All<PassRules>())
            if (Named(account, rules, id) is { } pass)
                return pass;
        return null;
    }

    /// <summary>The id of the current season, for a pass that is sold under its general name.</summary>
    public static string IdNow(Account account, string name) =>
        account.Content.Find<PassRules>(name) is { } rules ? Now(account, rules).Id : name;

    static Pass Now(Account account, PassRules rules) =>
        rules.seasonDays == 0
            ? new(account, rules, rules.Name, 0)
            : Season(account, rules, account.NowMs / (rules.seasonDays * GameDays.DayMs));

    static Pass? Named(Account account, PassRules rules, string id)
    {
        if (rules.seasonDays == 0)
            return rules.Name == id ? new(account, rules, id, 0) : null;
        string family = FamilyOf(rules);
        if (
            !id.StartsWith(family, StringComparison.Ordinal)
            || !long.TryParse(id[family.Length..], NumberStyles.None, CultureInfo.InvariantCulture, out long number)
        )
            return null;
        Pass season = Season(account, rules, number + rules.firstSeason - 1);
        bool hasBegun = season.Span >= rules.firstSeason && season.Span <= Now(account, rules).Span;
        return hasBegun && season.Id == id ? season : null;
    }

    static Pass Season(Account account, PassRules rules, long span) =>
        new(
            account,
            rules,
            string.Create(CultureInfo.InvariantCulture, $"{FamilyOf(rules)}{span - rules.firstSeason + 1:00}"),
            span
        );

    static string FamilyOf(PassRules rules) => rules.Name[..^DigitsOfSeason];
}
