/*
 * Hands each question about daily gifts to the inherited Post, which gets the function's name, the
 * request and the caller's token.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseDailyBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IDailyBackendClient
{
    public Task<DailyStatusResponse> GetStatusAsync(DailyStatusRequest request, CancellationToken ct) =>
        Post<DailyStatusResponse>("dailyGetStatus", request, ct);

    public Task<DailyOverviewResponse> GetOverviewAsync(CancellationToken ct) =>
        Post<DailyOverviewResponse>("dailyGetOverview", null, ct);

    /// <summary>
    /// No key is made here: a repeated claim must carry the same idempotencyKey, or it counts as
    /// new.
    /// </summary>
    public Task<DailyClaimResponse> ClaimRewardAsync(DailyClaimRequest request, CancellationToken ct) =>
        Post<DailyClaimResponse>("dailyClaimReward", request, ct);
}
