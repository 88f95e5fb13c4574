/*
 * Posts achievement requests to the server and shows each answer to the platform bridge before the
 * caller gets it. State reads go through a cache of 60 seconds, which claims are handed as well,
 * while progress reports go past it.
 */
using OutGame.Auth;
using OutGame.Platform;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseAchievementBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IAchievementBackendClient
{
    readonly ReadCache<AchievementStateResponse> _stateCache = new(TimeSpan.FromSeconds(60), static state => state.ok);

    /// <summary>
    /// The token goes to the cache only, so a caller who cancels doesn't cancel the post itself.
    /// Cached answers are mirrored too.
    /// </summary>
    public Task<AchievementStateResponse> GetStateAsync(
        AchievementCatalogRequest? request,
        bool forceRefresh,
        CancellationToken ct
    ) =>
        Mirror(
            _stateCache.GetAsync(
                () => Post<AchievementStateResponse>("gameAchievementGetState", request, CancellationToken.None),
                forceRefresh,
                ct
            )
        );

    public Task<AchievementStateResponse> ReportProgressAsync(AchievementReportRequest request, CancellationToken ct) =>
        Mirror(Post<AchievementStateResponse>("gameAchievementReportProgress", request, ct));

    public Task<AchievementStateResponse> ClaimTierAsync(AchievementClaimTierRequest request, CancellationToken ct) =>
        Mirror(Change(_stateCache, "gameAchievementClaimTier", request, ct));

    public Task<AchievementStateResponse> ClaimAllAsync(AchievementClaimAllRequest request, CancellationToken ct) =>
        Mirror(Change(_stateCache, "gameAchievementClaimAll", request, ct));

    public void InvalidateStateCache() => _stateCache.Invalidate();

    /// <summary>The platform's own achievements follow ours.</summary>
    static async Task<AchievementStateResponse> Mirror(Task<AchievementStateResponse> asked)
    {
        // Read before waiting, because another account may be signed in by the time the answer
        // arrives.
        string uid = AuthRuntimeContext.Uid;
        AchievementStateResponse state = await asked;
        // Not reached when the request ends in an exception.
        PlatformEngagementBridge.ObserveServerState(uid, state);
        return state;
    }
}
