using System.Globalization;

namespace Server;

/// <summary>A pass as it stands for one account. The books of each kind of play say how far it is.</summary>
/// <param name="Id">Each season has its own name.</param>
/// <param name="Span">The number of the season's span, counted since 1970; 0 for a pass that never ends.</param>
sealed record Pass(Account Account, PassRules Rules, string Id, long Span)
{
    const int DigitsOfSeason = 2;

    public long BeginsAtMs => Span * Rules.seasonDays * GameDays.DayMs;
    public long EndsAtMs => BeginsAtMs + Rules.seasonDays * GameDays.DayMs;

    public bool IsOver => Rules.seasonDays > 0 && Account.NowMs >= EndsAtMs;

    /// <summary>How much the account has of what the pass counts.</summary>
    public int Count =>
        Rules.mode switch
        {
            PassMode.StageClear => Campaign.HighestNormal(Account) + 1,
            PassMode.CampaignStageClear => Campaign.HighestNormal(Account, Rules.chapter) + 1,
            PassMode.EquipmentDrawCount => Account.Get<EquipmentSummons>().paidDraws,
            PassMode.HiddenMineFloor => Account.Get<Mine>().floors,
            PassMode.AstraLevel => Account.Get<AstraUpgrades>().InAll,
            _ => PassPoints.In(Account, Span),
        };

    /// <summary>The highest level that was reached, counted from 1; 0 for none yet.</summary>
    public int Reached => Math.Clamp((Count - Rules.start) / Rules.needed, 0, Rules.levels);

    public PassClaim Claim => PassClaims.Of(Account, Id);

    /// <summary>
    /// Whether the right side is open: the pass was bought, or there is no store and the player has come far enough.
    /// </summary>
    public bool HasRight(int reached) =>
        PremiumPasses.Has(Account, Id)
        || (Account.Store == StoreMode.Closed && reached >= PassRules.LevelsToSpecial(Rules.levels));

    public static Pass OfPoints(Account account) =>
        Now(account, account.Content.All<PassRules>().First(static rules => rules.mode == PassMode.Xp));

    /// <summary>The passes that a player sees.</summary>
    public static IEnumerable<Pass> All(Account account) =>
        account
            .Content.All<PassRules>()
            .OrderBy(static rules => rules.displayOrder)
            .Select(rules => Now(account, rules))
            .Where(pass =>
                account.Content.Find<PassRules>(pass.Rules.after) is not { } before
                || Now(account, before).Claim.left >= before.levels
            );

    /// <summary>The pass of that name, also a season that is over: a claim may have waited for a line.</summary>
    public static Pass? Find(Account account, string id)
    {
        foreach (PassRules rules in account.Content.All<PassRules>())
            if (Named(account, rules, id) is { } pass)
                return pass;
        return null;
    }

    /// <summary>What is sold under the name of a pass opens the season that runs.</summary>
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
