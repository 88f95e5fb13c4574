/*
 * Lets callers read and change campaign progress on the server without knowing how the requests
 * travel. Each method is one asynchronous call that takes a cancellation token and yields its own
 * response type. FirebaseCampaignBackendClient implements it, so a new method here needs a
 * matching one there.
 */
namespace OutGame.Backend;

/// <summary>The campaign and the challenge chapters.</summary>
public interface ICampaignBackendClient
{
    Task<CampaignGetProgressResponse> GetProgressAsync(CancellationToken ct);
    Task<CampaignStartRunResponse> StartRunAsync(CampaignStartRunRequest request, CancellationToken ct);
    Task<CampaignSweepResponse> SweepAsync(CampaignSweepRequest request, CancellationToken ct);
    /// <summary>
    /// Event sweeps go through this client too, with a request type apart from the campaign's.
    /// </summary>
    Task<EventSweepResponse> SweepEventAsync(EventSweepRequest request, CancellationToken ct);
    Task<CampaignConfirmClearResponse> ConfirmClearAsync(CampaignConfirmClearRequest request, CancellationToken ct);
    Task<RunRecordDeathV3Response> RecordDeathAsync(CampaignRecordDeathRequest request, CancellationToken ct);
    Task<CampaignAutoClearStarsResponse> AutoClearStarsAsync(
        CampaignAutoClearStarsRequest request,
        CancellationToken ct
    );
    Task<CampaignClaimStarRewardsResponse> ClaimStarRewardsAsync(
        CampaignClaimStarRewardsRequest request,
        CancellationToken ct
    );
    Task<ChallengeChapterProgressResponse> GetChallengeChapterProgressAsync(string chapterId, CancellationToken ct);
    Task<ChallengeChapterClaimResponse> ClaimChallengeChapterRewardAsync(
        ChallengeChapterClaimRequest request,
        CancellationToken ct
    );
}
