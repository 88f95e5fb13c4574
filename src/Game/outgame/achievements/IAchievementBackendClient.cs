namespace OutGame.Backend;

/// <summary>What the player has achieved, and what he gets for it.</summary>
public interface IAchievementBackendClient
{
    /// <summary>One answer serves for a minute.</summary>
    Task<AchievementStateResponse> GetStateAsync(
        AchievementCatalogRequest? request,
        bool forceRefresh,
        CancellationToken ct
    );

    Task<AchievementStateResponse> ReportProgressAsync(AchievementReportRequest request, CancellationToken ct);
    Task<AchievementStateResponse> ClaimTierAsync(AchievementClaimTierRequest request, CancellationToken ct);
    Task<AchievementStateResponse> ClaimAllAsync(AchievementClaimAllRequest request, CancellationToken ct);
}
