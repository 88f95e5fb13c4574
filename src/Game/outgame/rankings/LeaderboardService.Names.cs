using System.Collections;
using Engine;
using OutGame.Backend;

/// <content>Members that lead to <see cref="RankedScores"/>, and those for others who build on this game.</content>
public sealed partial class LeaderboardService
{
    /// <summary>For others who read by <see cref="GetAsync"/> or <see cref="GetCached"/>.</summary>
    string? _requestedViewMode;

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

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Game.Find<LeaderboardService>()?.ClearAll();

    /// <summary>The season of a board. Null while the border has no season.</summary>
    public static string? GetSeasonIdForCategory(string category) => RankedBoard.Of(category).KnownSeason;

    /// <summary>Sets the view of all later calls that name none. Null for the usual one.</summary>
    public void SetRequestedViewMode(string? viewMode) =>
        _requestedViewMode = viewMode == GlobalView ? GlobalView : null;

    /// <inheritdoc cref="Read"/>
    /// <summary>Reads a board, or an older answer when the server can't be reached.</summary>
    /// <param name="contextRadius">
    /// Changes nothing: everybody gets <see cref="DefaultContextRadius"/> players on each side, so that one answer
    /// serves all.
    /// </param>
    /// <returns>An answer that isn't ok when there is nothing to show.</returns>
    /// <exception cref="OperationCanceledException">The caller has given up.</exception>
    public async Task<LeaderboardGetResponse> GetAsync(
        string category,
        string? seasonId,
        bool forceRefresh,
        int contextRadius,
        CancellationToken ct
    )
    {
        ServerAnswer<LeaderboardGetResponse> answer = await BackendClient.Ask(
            Read(category, seasonId, _requestedViewMode, forceRefresh, ct)
        );
        return answer.Problem is null or OperationCanceledException
            ? answer.OrFail()
            : new() { category = category, seasonId = seasonId ?? GetSeasonIdForCategory(category) ?? DefaultSeasonId };
    }

    /// <summary>The last answer about a board, without asking the server. Null for none.</summary>
    /// <param name="allowStaleContext">
    /// Whether an answer without the players around this one is good enough.
    /// </param>
    public LeaderboardGetResponse? GetCached(string category, string? seasonId, bool allowStaleContext) =>
        AnswersOf(category).Fresh(KeyOf(seasonId, _requestedViewMode)) is { } known
        && (allowStaleContext || !NeedsContextRefresh(known))
            ? known
            : null;

    /// <summary>
    /// Writes the player's new name, head or frame into the known answers. An empty text changes nothing.
    /// </summary>
    public void PatchMyProfileSnapshot(string displayName, string avatarId, string frameId)
    {
        foreach (LeaderboardGetResponse answer in _answers.Values.SelectMany(static known => known.All))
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
}
