using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The rankings ("boards"), as the server last told them. The player's own scores go to the server through
/// <see cref="RankedScores"/>.
/// </summary>
public sealed class LeaderboardService : IForgetsAccount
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
    readonly Dictionary<string, ReadCache<LeaderboardGetResponse>> _boards = [];
    readonly RankedScores _scores;

    /// <summary>For others who read by <see cref="GetAsync"/> or <see cref="GetCached"/>.</summary>
    string? _requestedViewMode;

    public LeaderboardService()
        : this(null) { }

    /// <param name="client">Null for the client that the whole game shares.</param>
    public LeaderboardService(ILeaderboardBackendClient? client)
    {
        _client = client;
        _scores = new(this);
        ReleaseChannelContext.OnChannelChanged += ClearAll;
        UserProfileService.Instance.OnProfileChanged += profile =>
            PatchMyProfileSnapshot(profile.displayName, profile.avatarId, profile.frameId);
    }

    public static LeaderboardService Instance => Game.Own<LeaderboardService>();

    /// <summary>The boards to which a player's own scores are sent.</summary>
    public static IReadOnlyList<string> AllCategories { get; } =
    [.. RankedBoard.All.Where(static board => board.Own is not null).Select(static board => board.Category)];

    internal ILeaderboardBackendClient Client => _client ?? BackendClients.Leaderboard;

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Game.Find<LeaderboardService>()?.ClearAll();

    /// <summary>Forgets a board, since it has changed. Callers that already wait for an answer still get it.</summary>
    public static void Forget(string category) => Game.Find<LeaderboardService>()?.Invalidate(category);

    /// <summary>The season of a board. Null while the border has no season.</summary>
    public static string? GetSeasonIdForCategory(string category) =>
        category == CategoryBorderBlockade
            ? BorderBlockadeService.Instance.GetRankingDisplayContentSeasonId(null)
            : DefaultSeasonId;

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

    /// <summary>Sets the view of all later calls that name none. Null for the usual one.</summary>
    public void SetRequestedViewMode(string? viewMode) =>
        _requestedViewMode = viewMode == GlobalView ? GlobalView : null;

    /// <inheritdoc cref="Read"/>
    /// <param name="contextRadius">
    /// Changes nothing: everybody gets <see cref="DefaultContextRadius"/> players on each side, so that one answer
    /// serves all.
    /// </param>
    public Task<LeaderboardGetResponse> GetAsync(
        string category,
        string? seasonId,
        bool forceRefresh,
        int contextRadius,
        CancellationToken ct
    ) => Read(category, seasonId, _requestedViewMode, forceRefresh, ct);

    /// <summary>
    /// Reads a board. Callers that ask for the same one at the same time share a request. When the server can't be
    /// reached, an older answer is returned, but never one with a `boardId`, since such boards change too quickly.
    /// </summary>
    /// <param name="season">Null for the present one.</param>
    /// <param name="view">Null for the usual one, or <see cref="GlobalView"/>.</param>
    /// <returns>An answer that isn't ok when there is nothing to show.</returns>
    /// <exception cref="OperationCanceledException">The caller has given up.</exception>
    internal async Task<LeaderboardGetResponse> Read(
        string category,
        string? season,
        string? view,
        bool isForced,
        CancellationToken ct
    )
    {
        season = await ResolveSeasonIdAsync(category, season, ct);
        // The border has no season now, and so it has no board.
        if (season is null && BorderBlockadeService.Instance.HasUsableCachedOverview(allowStale: true))
            return new()
            {
                ok = true,
                category = category,
                unsupported = true,
            };
        ReadCache<LeaderboardGetResponse> board = BoardOf(category);
        string key = KeyOf(season, view);
        bool isLacking = board.Fresh(key) is { } known && NeedsContextRefresh(known);
        ServerAnswer<LeaderboardGetResponse> answer = await BackendClient.Ask(
            board.GetAsync(key, () => Fetch(category, season, view), isForced || isLacking, ct)
        );
        if (answer.Problem is null or OperationCanceledException)
            return answer.OrFail();
        return board.Last(key) is { boardId.Length: 0 } old
            ? old
            : new() { category = category, seasonId = season ?? DefaultSeasonId };
    }

    /// <summary>The last answer about a board, without asking the server. Null for none.</summary>
    /// <param name="allowStaleContext">
    /// Whether an answer without the players around this one is good enough.
    /// </param>
    public LeaderboardGetResponse? GetCached(string category, string? seasonId, bool allowStaleContext) =>
        BoardOf(category).Fresh(KeyOf(seasonId, _requestedViewMode)) is { } known
        && (allowStaleContext || !NeedsContextRefresh(known))
            ? known
            : null;

    /// <summary>Forgets the board in every season and view.</summary>
    public void Invalidate(string category) => BoardOf(category).Invalidate();

    void IForgetsAccount.ForgetAccount() => ClearAll();

    public void ClearAll()
    {
        foreach (ReadCache<LeaderboardGetResponse> board in _boards.Values)
            board.Invalidate();
        _scores.Forget();
        _requestedViewMode = null;
    }

    /// <summary>
    /// Writes the player's new name, head or frame into the known answers. An empty text changes nothing.
    /// </summary>
    public void PatchMyProfileSnapshot(string displayName, string avatarId, string frameId)
    {
        foreach (LeaderboardGetResponse answer in _boards.Values.SelectMany(static board => board.All))
        {
            if (answer.myEntry is not null)
                Patch(answer.myEntry);
            PatchOwn(answer.entries, answer.myRank);
            PatchOwn(answer.contextEntries, answer.myRank);
        }

        void PatchOwn(List<LeaderboardEntryDto> list, int myRank)
        {
            for (int i = 0; i < list.Count; i++)
            {
                int rank = list[i].rank >= 1 ? list[i].rank : i + 1;
                if (list[i].isMe || rank == myRank)
                    Patch(list[i]);
            }
        }

        void Patch(LeaderboardEntryDto entry)
        {
            if (displayName.Length > 0)
                entry.displayName = displayName;
            if (avatarId.Length > 0)
                entry.avatarId = avatarId;
            if (frameId.Length > 0)
                entry.frameId = frameId;
        }
    }

    /// <summary>Returns false when the score wasn't sent, or wasn't accepted.</summary>
    /// <param name="forceSubmit">Whether to send the score even shortly after the last one.</param>
    public Task<bool> SubmitScoreAsync(
        string category,
        int scorePrimary,
        int scoreSecondary,
        string? scoreText,
        bool forceSubmit,
        CancellationToken ct
    ) => _scores.Submit(category, scorePrimary, scoreSecondary, scoreText, forceSubmit, ct);

    /// <summary>Sends the player's present score to that board.</summary>
    public Task<bool> SubmitCurrentCategoryScoreAsync(string category, bool forceSubmit, CancellationToken ct) =>
        _scores.SubmitCurrent(category, forceSubmit, ct);

    /// <returns>The boards that have accepted a score.</returns>
    public static Task<List<string>> SubmitAllScoresAsync() => Instance._scores.SubmitAll();

    /// <summary>
    /// Sends the player's scores from the camp once in each game day, so that he stands on the boards even when he
    /// never looks at them.
    /// </summary>
    public static IEnumerator Co_SubmitOnceADay() => Instance._scores.Co_SubmitOnceADay();

    static string KeyOf(string? season, string? view) => $"{season}|{view}";

    static async Task<string?> ResolveSeasonIdAsync(string category, string? seasonId, CancellationToken ct)
    {
        if (!string.IsNullOrEmpty(seasonId))
            return seasonId;
        if (category != CategoryBorderBlockade)
            return DefaultSeasonId;
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        return raid.GetRankingDisplayContentSeasonId(await raid.GetActiveEventsAsync(forceRefresh: false, ct));
    }

    ReadCache<LeaderboardGetResponse> BoardOf(string category) =>
        _boards.TryGetValue(category, out ReadCache<LeaderboardGetResponse>? board)
            ? board
            : _boards[category] = new(
                static answer => answer.boardId.Length == 0 ? _lifetime : _lifetimeWithId,
                static answer => answer.ok
            );

    async Task<LeaderboardGetResponse> Fetch(string category, string? season, string? view)
    {
        if (season is null)
            throw new BackendCallException(
                CategoryBorderBlockade,
                0,
                "No Border Blockade ranking season is available."
            );
        return category == CategoryBorderBlockade
            ? await Client.GetBorderBlockadeAsync(season, DefaultContextRadius, CancellationToken.None)
            : await Client.GetAsync(category, season, view ?? "", DefaultContextRadius, CancellationToken.None);
    }
}
