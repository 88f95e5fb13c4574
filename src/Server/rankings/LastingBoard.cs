namespace Server;

/// <summary>
/// A ranking without seasons. Its scores follow from what the server knows of an account, since nobody believes what a
/// device reports.
/// </summary>
/// <param name="PointsOf">
/// What the player has reached. The request only says what the server can't know exactly.
/// </param>
/// <param name="TravellerAt">What an invented traveller has reached; 0 is the weakest.</param>
sealed record LastingBoard(
    string Name,
    Func<Account, LeaderboardSubmitRequest, Points> PointsOf,
    Func<RankingRules, int, Points> TravellerAt
)
{
    public static readonly IReadOnlyList<LastingBoard> All =
    [
        new(
            RankingNames.Power,
            static (account, asked) => new(Math.Min(asked.scorePrimary, OwnedPower.Of(account))),
            static (rules, number) => new((long)Math.Round(rules.power.At(number, rules.travellers.Count)))
        ),
        new(
            RankingNames.Challenge,
            static (account, asked) =>
            {
                (int level, int floor) = ModeProgress.FarthestInChallenge(account, asked.scoreSecondary);
                return new(level, floor);
            },
            static (rules, number) => new(1 + number / rules.travellersALevel, 1 + number % rules.floorsALevel)
        ),
        new(
            RankingNames.Feats,
            static (account, _) => new(Achievements.ScoreOf(account)),
            static (rules, number) => new(rules.featsEach * number)
        ),
    ];

    public static LastingBoard? Find(string name) => All.FirstOrDefault(board => board.Name == name);
}
