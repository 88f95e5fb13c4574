using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>
/// One of the rankings: how the game asks for it and shows it. A new one also needs a tab in `leaderboard-popup.xml`,
/// and the server has to know who stands there.
/// </summary>
/// <param name="Category">Its name in <see cref="RankingNames"/>.</param>
record RankedBoard(string Category)
{
    public static readonly IReadOnlyList<RankedBoard> All =
    [
        new(RankingNames.Challenge)
        {
            Tab = 1,
            Own = Challenge,
            Sentence = "modes.level_and_floor",
        },
        new(RankingNames.Power)
        {
            Tab = 0,
            Own = Power,
            IsOneNumber = true,
        },
        new(RankingNames.Feats)
        {
            Tab = 2,
            Own = Feats,
            IsOneNumber = true,
        },
        new RaidBoard { Tab = 3 },
    ];

    /// <summary>The place of its tab, from 0 on.</summary>
    public int Tab { get; private init; }

    /// <summary>
    /// Counts the player's present score, which is sent to the board. Its result is null while he has none. Null for a
    /// board whose scores are sent with its runs.
    /// </summary>
    public Func<RankedScore?>? Own { get; private init; }

    /// <summary>Whoever has no score yet stands there with 0. On the other boards he has no rank.</summary>
    public bool IsOneNumber { get; private init; }

    /// <summary>The key of the text for a score of two numbers. Without it, the server's own words are shown.</summary>
    string? Sentence { get; init; }

    /// <summary>
    /// Whether it begins anew with each season. The others last for ever, and may have a view of all players.
    /// </summary>
    public virtual bool HasSeasons => false;

    /// <summary>The season that is shown, as far as it is known without asking. Null for none.</summary>
    public virtual string? KnownSeason => LeaderboardService.DefaultSeasonId;

    /// <summary>Whether there surely is no season now, and so no board.</summary>
    public virtual bool IsPausing => false;

    /// <summary>The combat power of the hero in play, or else the last one that was stored.</summary>
    public static int CombatPower =>
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int power) && power >= 1
            ? power
            : Save.Local.lastRecordedCombatPower;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public static RankedBoard? Find(string category) => All.FirstOrDefault(board => board.Category == category);

    /// <summary>Also for a board that only the server knows. The game doesn't show it.</summary>
    public static RankedBoard Of(string category) => Find(category) ?? new(category);

    /// <summary>Like <see cref="KnownSeason"/>, but asks the server if it has to.</summary>
    public virtual Task<string?> FindSeason(CancellationToken ct) => Task.FromResult(KnownSeason);

    /// <param name="view">Null for the usual one.</param>
    public virtual Task<LeaderboardGetResponse> Ask(ILeaderboardBackendClient client, string season, string? view) =>
        client.GetAsync(Category, season, view ?? "", LeaderboardService.DefaultContextRadius, CancellationToken.None);

    /// <summary>Writes a number in the way of the player's language, since the server has one form for all.</summary>
    public static string Write(string told) =>
        long.TryParse(told, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out long number)
            ? Write(number)
            : told;

    /// <summary>Writes a score as the board shows it.</summary>
    /// <param name="told">The server's own words for it.</param>
    public string Write(int first, int second, string told) =>
        IsOneNumber ? Write(first)
        : Sentence is not null && first > 0 ? Game.Of<Texts>().Format(Sentence, first, second)
        : Write(told);

    static string Write(long number) => number.ToString("N0", Texts.Writing);

    static RankedScore? Challenge()
    {
        int level = Save.Server.classicChallengeLevel,
            floor = Save.GetChallengeBestFloor(level);
        return new(level, floor, string.Create(CultureInfo.InvariantCulture, $"Lv.{level} / {floor}F"));
    }

    static RankedScore? Feats()
    {
        int score = Save.Server.achievementScore;
        return new(score, 0, score.ToString(CultureInfo.InvariantCulture));
    }

    static RankedScore? Power()
    {
        int power = CombatPower;
        return power >= 1 ? new(power, 0, power.ToString("N0", CultureInfo.InvariantCulture)) : null;
    }
}

/// <summary>A score as this device knows it.</summary>
/// <param name="Second">Decides between players whose first number is the same.</param>
/// <param name="Text">For the server.</param>
readonly record struct RankedScore(int First, int Second, string Text);
