using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The rankings ("boards"), as the server last told them. The player's own scores go to the server through
/// <see cref="RankedScores"/>.
/// </summary>
public sealed partial class LeaderboardService : IForgetsAccount
{
    public const string CategoryChallengeMode = RankingNames.Challenge,
        CategoryCombatPower = RankingNames.Power,
        CategoryAchievementScore = RankingNames.Feats,
        CategoryBorderBlockade = RankingNames.Raid;
    public const string DefaultSeasonId = "all_time",
        GlobalView = "global";
    public const int DefaultContextRadius = 50,
        TopPodiumCount = 3;

    /// <summary>How long an answer is new enough. Boards with a `boardId` change quickly.</summary>
    static readonly TimeSpan _lifetime = TimeSpan.FromHours(24),
        _lifetimeWithId = TimeSpan.FromSeconds(60);

    readonly ILeaderboardBackendClient? _client;

    /// <summary>By category. Each season and view of a board has an answer of its own.</summary>
    readonly Dictionary<string, ReadCache<LeaderboardGetResponse>> _answers = [];
    readonly RankedScores _scores;

    public LeaderboardService()
        : this(null) { }

    /// <param name="client">Null for the client that the whole game shares.</param>
    public LeaderboardService(ILeaderboardBackendClient? client)
    {
        _client = client;
        _scores = new(this);
        ReleaseChannelContext.OnChannelChanged += ClearAll;
        // For others, who read answers here. ShownBoard itself puts in the present name and face.
        UserProfileService.Instance.OnProfileChanged += profile =>
            PatchMyProfileSnapshot(profile.displayName, profile.avatarId, profile.frameId);
    }

    public static LeaderboardService Instance => Game.Own<LeaderboardService>();

    /// <summary>The boards to which a player's own scores are sent.</summary>
    public static IReadOnlyList<string> AllCategories { get; } =
    [.. RankedBoard.All.Where(static board => board.Own is not null).Select(static board => board.Category)];

    internal ILeaderboardBackendClient Client => _client ?? BackendClients.Leaderboard;

    /// <summary>Forgets a board, since it has changed. Callers that already wait for an answer still get it.</summary>
    public static void Forget(string category) => Game.Find<LeaderboardService>()?.Invalidate(category);

    /// <summary>Whether an answer lacks the players around this one, and must be asked for again.</summary>
    public static bool NeedsContextRefresh(LeaderboardGetResponse response)
    {
        if (response is not { ok: true, unsupported: false })
            return false;
        if (response.entries.Count > TopPodiumCount)
            return true;
        int rank = response.myRank >= 1 ? response.myRank : response.myEntry?.rank ?? response.myRank;
        return response.contextEntries.Count == 0
            && (rank > TopPodiumCount || response is { myRank: <= 0, myEntry: not null });
    }

    /// <summary>
    /// Reads a board. Callers that ask for the same one at the same time share a request. When the server can't be
    /// reached, an older answer is returned, but never one with a `boardId`, since such boards change too quickly.
    /// Without one it throws, so that a screen can say what went wrong.
    /// </summary>
    /// <param name="season">Null for the present one.</param>
    /// <param name="view">Null for the usual one, or <see cref="GlobalView"/>.</param>
    internal async Task<LeaderboardGetResponse> Read(
        string category,
        string? season,
        string? view,
        bool isForced,
        CancellationToken ct
    )
    {
        var board = RankedBoard.Of(category);
        if (string.IsNullOrEmpty(season))
            season = await board.FindSeason(ct);
        if (season is null)
            return board.IsPausing
                ? new()
                {
                    ok = true,
                    category = category,
                    seasonId = DefaultSeasonId,
                    unsupported = true,
                }
                : throw new BackendCallException(category, 0, "The server hasn't told which season there is.");
        ReadCache<LeaderboardGetResponse> answers = AnswersOf(category);
        string key = KeyOf(season, view);
        bool isLacking = answers.Fresh(key) is { } known && NeedsContextRefresh(known);
        try
        {
            return await answers.GetAsync(key, () => board.Ask(Client, season, view), isForced || isLacking, ct);
        }
        catch (Exception problem)
            when (problem is not OperationCanceledException && answers.Last(key) is { boardId.Length: 0 })
        {
            Log.Warning($"[rankings] the board stays as it was known: {problem.Message}");
            return answers.Last(key)!; // It was there a line ago.
        }
    }

    /// <summary>Forgets the board in every season and view.</summary>
    public void Invalidate(string category) => AnswersOf(category).Invalidate();

    void IForgetsAccount.ForgetAccount() => ClearAll();

    public void ClearAll()
    {
        foreach (ReadCache<LeaderboardGetResponse> known in _answers.Values)
            known.Invalidate();
        _scores.Forget();
        _requestedViewMode = null;
    }

    static string KeyOf(string? season, string? view) => $"{season}|{view}";

    ReadCache<LeaderboardGetResponse> AnswersOf(string category) =>
        _answers.TryGetValue(category, out ReadCache<LeaderboardGetResponse>? known)
            ? known
            : _answers[category] = new(
                static answer => answer.boardId.Length == 0 ? _lifetime : _lifetimeWithId,
                static answer => answer.ok
            );
}
