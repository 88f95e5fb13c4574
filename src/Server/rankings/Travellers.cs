namespace Server;

/// <summary>
/// The scores of the invented travellers in each ranking, the weakest first. They are the same for all players.
/// </summary>
static class Travellers
{
    public static IReadOnlyList<Score> On(Account account, LastingBoard board) => On(account, board.TravellerAt);

    public static IReadOnlyList<Score> On(Account account, RaidSeason season)
    {
        long health = season.Config.HealthAt(BorderBlockadeDifficulty.Easy);
        return On(account, (rules, number) =>
            new((long)Math.Round(rules.raid.At(number, rules.travellers.Count) * health))
        );
    }

    static IReadOnlyList<Score> On(Account account, Func<RankingRules, int, Points> reached)
    {
        RankingRules rules = account.Content.Get<RankingRules>(RankingRules.ResourceName);
        return
        [
            .. rules.travellers.Select(
                (one, number) =>
                {
                    Points points = reached(rules, number);
                    // No account has an id like this. With the time 0, travellers come before players with the same
                    // score.
                    return new Score(
                        $"traveller {number:000}",
                        points.First,
                        points.Floor ?? 0,
                        AtMs: 0,
                        new ShownPlayer(one.name, ProfileAvatars.IdOf(one.hero, 0), one.frame, points.Text).Text
                    );
                }
            ),
        ];
    }
}
