/*
 * Sends the campaign's requests to the server, one call for each method, and returns the task of
 * the typed answer. The inherited Post does the work; the methods only pair a call's name with its
 * request and response types and hand on the cancellation token. The class adds no state and no
 * handling of failures of its own.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseCampaignBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        ICampaignBackendClient
{
    /// <summary>
    /// Sends no request body, since the call has no arguments.
    /// </summary>
    public Task<CampaignGetProgressResponse> GetProgressAsync(CancellationToken ct) =>
        Post<CampaignGetProgressResponse>("gameCampaignGetProgress", null, ct);

    public Task<CampaignStartRunResponse> StartRunAsync(CampaignStartRunRequest request, CancellationToken ct) =>
        Post<CampaignStartRunResponse>("gameCampaignStartRun", request, ct);

    /// <summary>
    /// This name lacks the "game" that most others begin with. The names are plain strings that the
    /// compiler can't check against the server, so don't align them by looks.
    /// </summary>
    public Task<CampaignSweepResponse> SweepAsync(CampaignSweepRequest request, CancellationToken ct) =>
        Post<CampaignSweepResponse>("campaignSweep", request, ct);

    public Task<EventSweepResponse> SweepEventAsync(EventSweepRequest request, CancellationToken ct) =>
        Post<EventSweepResponse>("gameEventSweep", request, ct);

    public Task<CampaignConfirmClearResponse> ConfirmClearAsync(
        CampaignConfirmClearRequest request,
        CancellationToken ct
    ) => Post<CampaignConfirmClearResponse>("gameCampaignConfirmClear", request, ct);

    /// <summary>
    /// Answers with the run's own response type, not with a campaign one.
    /// </summary>
    public Task<RunRecordDeathV3Response> RecordDeathAsync(CampaignRecordDeathRequest request, CancellationToken ct) =>
        Post<RunRecordDeathV3Response>("gameCampaignRecordDeath", request, ct);

    public Task<CampaignAutoClearStarsResponse> AutoClearStarsAsync(
        CampaignAutoClearStarsRequest request,
        CancellationToken ct
    ) => Post<CampaignAutoClearStarsResponse>("gameCampaignAutoClearStars", request, ct);

    public Task<CampaignClaimStarRewardsResponse> ClaimStarRewardsAsync(
        CampaignClaimStarRewardsRequest request,
        CancellationToken ct
    ) => Post<CampaignClaimStarRewardsResponse>("campaignClaimStarRewards", request, ct);

    /// <summary>
    /// Wraps the bare id in a request object, while claiming the reward takes a request that the
    /// caller has filled.
    /// </summary>
    public Task<ChallengeChapterProgressResponse> GetChallengeChapterProgressAsync(
        string chapterId,
        CancellationToken ct
    ) =>
        Post<ChallengeChapterProgressResponse>(
            "gameChallengeGetChapterProgress",
            new ChallengeChapterProgressRequest { chapterId = chapterId },
            ct
        );

    public Task<ChallengeChapterClaimResponse> ClaimChallengeChapterRewardAsync(
        ChallengeChapterClaimRequest request,
        CancellationToken ct
    ) => Post<ChallengeChapterClaimResponse>("gameChallengeClaimChapterReward", request, ct);
}
