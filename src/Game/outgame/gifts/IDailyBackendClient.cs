/*
 * Reads the status and the overview of the daily gifts and claims them, each call cancellable by
 * its token.
 */
namespace OutGame.Backend;

/// <summary>The gifts for coming back each day.</summary>
public interface IDailyBackendClient
{
    Task<DailyStatusResponse> GetStatusAsync(DailyStatusRequest request, CancellationToken ct);
    Task<DailyOverviewResponse> GetOverviewAsync(CancellationToken ct);
    Task<DailyClaimResponse> ClaimRewardAsync(DailyClaimRequest request, CancellationToken ct);
}
