/*
 * Turns each call for the rankings into one POST to a named server function and hands back its
 * answer as it comes. Requests are built here from the arguments, except for a submitted score,
 * whose request the caller has filled in. Nothing is cached, retried or caught here, so a failure
 * of Post reaches the caller through the task.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseLeaderboardBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        ILeaderboardBackendClient
{
    /// <summary>
    /// Taken from BackendClients at each access instead of being kept here, which lets
    /// SetInstanceForTests put another client in its place.
    /// </summary>
    public static FirebaseLeaderboardBackendClient Instance =>
        BackendClients.Get(static () => new FirebaseLeaderboardBackendClient());

    public static void SetInstanceForTests(FirebaseLeaderboardBackendClient? client) => BackendClients.Set(client);

    /// <summary>Does nothing: there is only one address for rankings, so it never has to be found out.</summary>
    public static void ResetRankingRouteProbe() { }

    public Task<LeaderboardGetResponse> GetAsync(
        string category,
        string seasonId,
        string viewMode,
        int contextRadius,
        CancellationToken ct
    ) =>
        Post<LeaderboardGetResponse>(
            "gameLeaderboardGet",
            new LeaderboardGetRequest
            {
                category = category,
                seasonId = seasonId,
                viewMode = viewMode,
                contextRadius = contextRadius,
            },
            ct
        );

    /// <summary>
    /// Differs from GetAsync in its server function and its fixed category. The season's id is sent
    /// both as seasonId and as contentSeasonId, and viewMode keeps the default of the request.
    /// </summary>
    public Task<LeaderboardGetResponse> GetBorderBlockadeAsync(
        string contentSeasonId,
        int contextRadius,
        CancellationToken ct
    ) =>
        Post<LeaderboardGetResponse>(
            "gameBorderBlockadeLeaderboardGet",
            new LeaderboardGetRequest
            {
                category = LeaderboardService.CategoryBorderBlockade,
                seasonId = contentSeasonId,
                contentSeasonId = contentSeasonId,
                contextRadius = contextRadius,
            },
            ct
        );

    public Task<LeaderboardSubmitResponse> SubmitAsync(LeaderboardSubmitRequest request, CancellationToken ct) =>
        Post<LeaderboardSubmitResponse>("gameLeaderboardSubmit", request, ct);
}
