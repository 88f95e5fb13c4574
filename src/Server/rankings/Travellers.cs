namespace Server;

/// <summary>
/// The scores of the invented travellers in each ranking, the weakest first. They are the same for all players.
/// </summary>
static class Travellers
{
    /// <summary>The travellers in a ranking without seasons.</summary>
    public static IReadOnlyList<Score> On(Account account, string category) =>
        On(
            account,
            category switch
            {
                Rankings.Challenge => static (rules, number) =>
                    (1 + number / rules.travellersALevel, 1 + number % rules.floorsALevel),
                Rankings.Feats => static (rules, number) => (rules.featsEach * number, null),
                _ => static (rules, number) => ((long)Math.Round(rules.power.At(number, rules.travellers.Count)), null),
            }
        );

    public static IReadOnlyList<Score> On(Account account, RaidSeason season)
    {
        long health = season.Config.HealthAt(BorderBlockadeDifficulty.Easy);
        return On(account, (rules, number) =>
            ((long)Math.Round(rules.raid.At(number, rules.travellers.Count) * health), null)
        );
    }

    static IReadOnlyList<Score> On(Account account, Func<RankingRules, int, (long First, long? Floor)> reached)
    {
        RankingRules rules = account.Content.Get<RankingRules>(RankingRules.ResourceName);
        return
        [
            .. rules.travellers.Select(
                (one, number) =>
                {
                    (long first, long? floor) = reached(rules, number);
                    // No account has an id like this. With the time 0, travellers come before players with the same
                    // score.
                    return new Score(
                        $"traveller {number:000}",
                        first,
                        floor ?? 0,
                        AtMs: 0,
                        new ShownPlayer(
                            one.name,
                            ProfileAvatars.IdOf(one.hero, 0),
                            one.frame,
                            floor is { } at ? Rankings.PointsOf(first, at) : Rankings.PointsOf(first)
                        ).Text
                    );
                }
            ),
        ];
    }
}
